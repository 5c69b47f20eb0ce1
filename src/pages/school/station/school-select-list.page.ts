/*
 * Searches for schools by name and filter, and keeps track of the ones that the user follows. The
 * search text and the filter together are the input of `found`, so a change of either starts a new
 * search. `follows` holds the platform's list of followed schools, and `followedIds` is a set of
 * their domains that can be changed ahead of the next load. A tap on a star goes through
 * `handleFollow`, which checks the limit before it sends anything.
 */
import { ChangeDetectionStrategy, Component, inject, linkedSignal, signal } from '@angular/core';
import { ListContent } from '../../../components/lists/list-content.component';
import { pagedList, type PagedList } from '../../../components/lists/paged-list';
import { SearchField } from '../../../components/lists/search-field.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { RowOf } from '../../../directives/row-of.directive';
import { readFilter } from './school-filter';
import { SchoolFilterBar } from './school-filter.component';
import { SCHOOL_ROW_HEIGHT, SchoolRow } from './school-row.component';
import { followToggle, schoolSelection } from './station-actions';
import { MAX_FOLLOWED, StationService, type StationSchool } from './station.service';

/** Page where station users select one of the schools in their areas. */
@Component({
  selector: 'app-school-select-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListContent, PageHeader, RowOf, SchoolFilterBar, SchoolRow, SearchField],
  templateUrl: './school-select-list.page.html',
})
export class SchoolSelectListPage {
  private readonly nav = inject(NavService);
  private readonly station = inject(StationService);
  private readonly util = inject(UtilService);

  protected readonly rowHeight = SCHOOL_ROW_HEIGHT;
  protected readonly choose = schoolSelection();
  /** The last search text. Entering the same text again repeats the search. */
  protected readonly name = signal('', { equal: () => false });
  protected readonly filter = signal(readFilter());
  private readonly found = pagedList(
    () => [this.name(), this.filter()] as const,
    ([name, filter], page) => this.station.search(name, filter, page),
  );
  protected readonly list: PagedList<StationSchool> = {
    ...this.found,
    // Replaces the `reload` copied from `found`, so that one call renews both lists. `follows` is
    // declared further down, which works because it is read only when the function is called.
    reload: async () => void (await Promise.all([this.follows.reload(), this.found.reload()])),
  };
  protected readonly follows = loaded(
    () => undefined,
    () => this.station.followed(),
  );
  /**
   * Rebuilt whenever `follows` delivers new data. Until then, `follow` edits it directly, so a
   * star changes without waiting for the reload.
   */
  protected readonly followedIds = linkedSignal(
    () => new Set((this.follows.data()?.rows ?? []).map(({ domain }) => domain)),
  );

  private readonly follow = followToggle(({ domain }, on) => {
    // Creates a new set, because changing the old one in place wouldn't notify the signal's
    // readers.
    this.followedIds.update(
      (schools) => new Set([...schools].filter((one) => one !== domain).concat(on ? domain : [])),
    );
    this.util.presentToast(on ? '添加关注成功' : '取消关注成功');
    // Also brings `total` up to date, which the limit in `handleFollow` depends on.
    void this.follows.reload();
  });

  protected handleFollow(school: StationSchool): void {
    const on = !this.followedIds().has(school.domain);
    // The limit blocks only new follows: with 200 schools followed, the user can still unfollow
    // one.
    const full = (this.follows.data()?.total ?? 0) >= MAX_FOLLOWED;
    if (on && full) this.util.presentToast(`最多可关注${MAX_FOLLOWED}所学校`);
    else void this.follow(school, on);
  }

  protected async goToFollow(): Promise<void> {
    const list = await this.follows.waitForData();
    // The page gives a result only if a school was unfollowed, so a plain return causes no reload.
    if (list && (await this.nav.open('SchoolFollowListPage', { data: list.rows }))) await this.follows.reload();
  }
}
