/*
 * Builds the two actions that the school lists share. Both factories call `inject` at once, so
 * they must run in an injection context, such as a page's field initializer; the functions they
 * return can be called later.
 */
import { inject } from '@angular/core';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { action } from '../../../core/requests/action';
import { StationService, type StationSchool } from './station.service';

/** Returns a function that selects a school and goes back to the tabs. */
export function schoolSelection(): (school: StationSchool) => Promise<void> {
  const nav = inject(NavService);
  const page = inject(Page);
  const profile = inject(ProfileService);
  const util = inject(UtilService);
  return async (school) => {
    // Ignores further taps once a school is chosen, so a double tap can't select twice or close
    // two pages.
    if (page.leaving()) return;
    page.leaving.set(true);
    profile.setCurrentRet(school);
    util.eventsPublish('todo:change', true);
    const tabs = nav.find('TabsPage');
    // Without an open tabs page there is nothing to go back to, so only this page closes.
    await (tabs ? nav.popTo(tabs) : page.close());
  };
}

/** Returns a function that follows a school or, after a question, unfollows it. */
export function followToggle(
  done: (school: StationSchool, on: boolean) => void,
): (school: StationSchool, on: boolean) => Promise<void> {
  const station = inject(StationService);
  const util = inject(UtilService);
  const follow = action((school: StationSchool, on: boolean) => station.follow(school, on), {
    cover: '',
    done: (_, school, on) => done(school, on),
    failed: () => util.presentToast('操作失败，请重试'),
  });
  return async (school, on) => {
    // Only unfollowing asks first. If the user declines, no request is sent and `done` isn't
    // called.
    if (on || (await util.ask({ message: '是否取消关注', cancel: '取消' }))) await follow.run(school, on);
  };
}
