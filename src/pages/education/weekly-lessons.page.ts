/*
 * Lists the weekly lessons of one grade, with the grades as tabs and the current week of the term
 * in the header. The grades load first, the first of them becomes the chosen one, and its id
 * drives the paged list. The replies for the list also carry the current week, which is stored
 * separately and used to highlight the matching lesson.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import type { PageResult, Reply } from '../../core/requests/api.service';
import { NAMELESS, sameId } from '../../core/texts/texts';
import { RowOf } from '../../directives/row-of.directive';
import { EducationService, type Id, type Lesson } from './education.service';

@Component({
  selector: 'app-weekly-lessons-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListContent, LoadStateComponent, PageHeader, RowOf, Tabs],
  template: `
    <ion-header heading="每周一课">
      <div below>
        <p>当前为第 {{ week() || '–' }} 周</p>
        @if (grade(); as chosen) {
          <app-tabs [tabs]="tabs()" [chosen]="chosen" (chosenChange)="grade.set($event)" (reselected)="list.reload()" />
        }
      </div>
    </ion-header>
    <ion-content list end="暂无更多数据" [empty]="grade() ? '没有数据' : ''" [rowHeight]="76">
      @if (!grade()) {
        <app-load-state [of]="grades" />
      }
      <ng-template [rowOf]="list" let-lesson>
        <button
          class="row opens"
          [class.this-week]="isThisWeek(lesson)"
          (click)="nav.push('LegalClassroomSubjectPage', { id: lesson.id })"
        >
          <span class="grow">
            <strong class="cut">第{{ lesson.weekCount }}周 《{{ lesson.subject }}》</strong>
            <span class="soft small">{{ grade()?.label }}</span>
          </span>
          @if (isThisWeek(lesson)) {
            <span class="tag">本周</span>
          }
        </button>
      </ng-template>
    </ion-content>
  `,
  styles: `
    p {
      padding: 6px var(--edge);
      text-align: center;
    }
    .row {
      background: var(--surface);
    }
    .this-week {
      background: var(--blue-soft);
    }
    .this-week strong {
      color: var(--blue);
    }
    .tag {
      background: var(--blue);
      color: #fff;
    }
    strong {
      display: block;
    }
  `,
})
export class WeeklyLessonsPage {
  private readonly education = inject(EducationService);
  private readonly profile = inject(ProfileService);
  protected readonly nav = inject(NavService);

  /**
   * The request needs no parameter, so the source is a constant undefined.
   */
  protected readonly grades = loaded(
    () => undefined,
    () => this.education.grades(),
  );
  /**
   * Empty until the grades have arrived, which leaves grade undefined and makes the template show
   * the load state of the grades.
   */
  protected readonly tabs = computed(
    () => this.grades.data()?.map(({ id, name }) => ({ id, label: name || NAMELESS })) ?? [],
  );
  /**
   * Starts with the first tab and can be set by a tap on another. If the tabs are computed anew,
   * the choice falls back to the first one. With no tabs it is undefined.
   */
  protected readonly grade = linkedSignal(() => this.tabs()[0]);
  /** Current week of the term. 0 until the first reply. */
  protected readonly week = signal<Id>(0);
  /**
   * The permission counts only after the grades have loaded, so no request goes out with an empty
   * grade id just because they are still on their way. A loaded but empty list of grades is
   * truthy, so in that case the request is sent, and it still supplies the week.
   */
  protected readonly list = pagedList(
    () => ({
      allowed: this.grades.data() && this.profile.checkPermission('classroom:read'),
      gradeId: this.grade()?.id ?? '',
    }),
    async ({ allowed, gradeId }, page): Promise<Reply<PageResult<Lesson> | null>> => {
      if (!allowed) return { ok: true, data: null };
      const reply = await this.education.lessons(gradeId, page);
      if (!reply.ok) return reply;
      // A reply without data, or without one of these fields, gives week 0 and no page. The header
      // then shows a dash instead of a number.
      const { week = 0, resourceWeekPlanPage = null } = reply.data ?? {};
      // Set on each successful reply, including those for further pages, so the header follows the
      // latest one.
      this.week.set(week);
      // Without a grade, the service may send the lessons of all grades, so only `week` is used.
      return { ok: true, data: gradeId === '' ? null : resourceWeekPlanPage };
    },
    1,
  );

  constructor() {
    closeWhenRefused(this.list);
    // Loads two steps ahead: the page of a lesson, and the page of a material that can be opened
    // from there.
    preloadPages(() => ['LegalClassroomSubjectPage', 'LegalClassroomDetailPage']);
  }

  /**
   * Both values can be a number or a string, and a strict comparison would keep 12 and "12" apart.
   */
  protected isThisWeek({ weekCount }: Lesson): boolean {
    return sameId(weekCount, this.week());
  }
}
