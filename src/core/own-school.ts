import { effect, inject, untracked } from '@angular/core';
import { NavService, Page } from './nav.service';
import { ProfileService } from './profile.service';

/**
 * Keeps a page in one school, at first the one that it was opened in: what it sends goes there, even when a notification
 * has taken the user to another school meanwhile.
 */
export function ownSchool(school?: () => string | undefined): void {
  const [nav, page, profile] = [inject(NavService), inject(Page), inject(ProfileService)];
  const opened = profile.currentRet()?.domain;
  effect(() => {
    const domain = school ? school() : opened;
    if (domain && nav.front() === page) untracked(() => void profile.changeDomain(domain));
  });
}
