import { Injectable, effect, inject, untracked } from '@angular/core';
import { PAGES } from '../app/pages';
import { idle } from './idle';
import { NavService, type PageEntry } from './nav.service';

type Part = () => Promise<unknown>;

/** What nearly every page is made of. */
const PARTS: readonly Part[] = [
  () => import('../components/page-header.component'),
  () => import('../components/list-content.component'),
  () => import('@ionic/core/components/ion-modal.js'),
];

/** Loads what will probably be opened next while the phone has nothing else to do, so that it opens without a wait. */
@Injectable({ providedIn: 'root' })
export class LoadAhead {
  private readonly nav = inject(NavService);
  private readonly loaded = new Set<Part>();
  private wanted: readonly Part[] = [];
  private working = false;

  /** The likeliest page first. Names that aren't built are passed over. */
  expect(names: readonly (string | undefined)[]): void {
    const pages = names.flatMap((name) => {
      const entry: PageEntry | undefined = name && this.nav.has(name) ? PAGES[name] : undefined;
      return entry ? [typeof entry === 'function' ? entry : entry.page] : [];
    });
    this.wanted = [...new Set([...PARTS, ...pages, ...this.wanted])];
    if (!this.working) void this.work();
  }

  private async work(): Promise<void> {
    this.working = true;
    await import('./page-transition').then((m) => this.nav.useTransition(m.iosTransitionAnimation));
    for (let next; (next = this.wanted.find((part) => !this.loaded.has(part)));) {
      await idle();
      this.loaded.add(next);
      // What can't be loaded now is loaded, or missed, when it is opened.
      await next().catch(() => undefined);
    }
    this.working = false;
  }
}

/** Says what can be opened from here, as soon as that is known. */
export function leadsTo(names: () => readonly (string | undefined)[]): void {
  const ahead = inject(LoadAhead);
  effect(() => {
    const known = names();
    untracked(() => ahead.expect(known));
  });
}
