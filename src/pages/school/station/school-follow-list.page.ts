/*
 * Lists the schools that the user follows and lets the user select or unfollow them. The opener
 * passes the rows in; `dataArray` holds a local version of them that shrinks with each successful
 * unfollow, while the page stays open.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { RowWindow } from '../../../components/lists/row-window.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import { SCHOOL_ROW_HEIGHT, SchoolRow } from './school-row.component';
import { followToggle, schoolSelection } from './station-actions';
import type { StationSchool } from './station.service';

@Component({
  selector: 'app-school-follow-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, RowWindow, SchoolRow],
  template: `
    <ion-header heading="特别关注" />
    <ion-content>
      @if (dataArray().length) {
        <app-row-window [rows]="dataArray()" [height]="rowHeight" [template]="row" />
      } @else {
        <p class="empty">没有数据</p>
      }
      <ng-template #row let-school>
        <app-school-row
          [school]="school"
          [followed]="true"
          (chosen)="choose(school)"
          (followTapped)="follow(school, false)"
        />
      </ng-template>
    </ion-content>
  `,
})
export class SchoolFollowListPage {
  readonly data = input<StationSchool[]>([]);

  /** The result is "refresh" if the user has unfollowed a school. */
  readonly page = inject<Page<'refresh'>>(Page);

  protected readonly rowHeight = SCHOOL_ROW_HEIGHT;
  protected readonly choose = schoolSelection();
  /**
   * A linked signal can be changed here without touching the input, and starts afresh if the input
   * changes.
   */
  protected readonly dataArray = linkedSignal(() => this.data());

  protected readonly follow = followToggle((school) => {
    // Removes the row by identity, so `school` must be the same object that this list holds.
    this.dataArray.update((schools) => schools.filter((one) => one !== school));
    // Set only after a successful unfollow, so the opener can tell whether its own data is out of
    // date.
    this.page.setResult('refresh');
  });
}
