/*
 * Shows the standard for guards or for equipment, with the school's own figures on top and a
 * foldable card for each grade. `kind` selects an entry of `STANDARDS`, which supplies the
 * wording, the request and the content, so most of the page is the same for both. The school's
 * data comes from the caller through `figures`, and `rules` adds what that lacks. `grades` joins
 * the two and marks the school's own grade, whose card starts unfolded.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { ColouredText, type Piece } from '../../components/records/coloured-text.component';
import { UtilService } from '../../core/dialogs/util.service';
import { groupBy } from '../../core/texts/group-by';
import { sameId } from '../../core/texts/texts';
import { PrecautionService } from './precaution.service';
import {
  isUnderstaffed,
  toValue,
  peopleOf,
  type EquipmentStandardItem,
  type MaybeSignal,
  type SchoolFigures,
} from './school-figures';
import { STANDARDS, criterionInWords, gradeName, type Standard } from './standard';

/**
 * An empty `items` array still counts as present in the template, so equipment is shown as a table
 * even without rows. Guards have no `items` and get sentences, or 暂无 if there is no rule for the
 * grade.
 */
@Component({
  selector: 'app-standard-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ColouredText, IonContent, LoadStateComponent, PageHeader],
  template: `
    @let title = '“' + standard().name + '”基本建设标准';
    <ion-header [heading]="'学校' + title" />
    <ion-content>
      <section class="card padded">
        <h2>{{ school().facts?.name || '学校' }}基本情况</h2>
        <p><app-coloured-text [pieces]="summary()" /></p>
        @if (kind() === 'people' && isUnderstaffed(school())) {
          @let people = school().people;
          <p class="insufficient">
            当前校内保安人员专职{{ people?.fulltimeParolNum ?? '-' }}名兼职{{
              people?.parttimeParolNum ?? '-'
            }}名（未达标）
          </p>
        }
      </section>
      @for (grade of grades(); track grade.name) {
        <details class="card" [open]="grade.own">
          <summary class="row unfolds">
            <span class="grow">
              <h3>{{ grade.name }}{{ title }}</h3>
              <span class="soft">{{ grade.criterion }}</span>
            </span>
          </summary>
          @if (grade.items; as items) {
            <table>
              <thead>
                <tr>
                  <th>器材名称</th>
                  <th>标准数量</th>
                  <th>当前数量</th>
                </tr>
              </thead>
              <tbody>
                @for (item of items; track $index) {
                  <tr>
                    <td>{{ item.equipment_name ?? '-' }}</td>
                    <td>{{ item.number ?? '-' }}</td>
                    <td [class.insufficient]="isShort(item)">{{ (isOwn(item) ? item.peizhi : undefined) ?? '-' }}</td>
                  </tr>
                }
              </tbody>
            </table>
          } @else {
            <div class="block">
              @for (sentence of grade.guards; track $index) {
                <p><app-coloured-text [pieces]="sentence" /></p>
              } @empty {
                <p>暂无</p>
              }
            </div>
          }
        </details>
      } @empty {
        <app-load-state [of]="rules" />
      }
    </ion-content>
  `,
  styles: `
    h2,
    h3 {
      font-weight: 600;
    }
    .padded p {
      margin-top: 8px;
    }
    .insufficient {
      color: var(--red);
      font-weight: 600;
    }
    .block,
    table {
      border-top: 1px solid var(--line);
    }
    .block p + p {
      margin-top: 8px;
    }
    table {
      width: 100%;
      border-collapse: collapse;
    }
    th,
    td {
      height: 44px;
      padding: 0 var(--edge);
      text-align: end;
    }
    th:first-child,
    td:first-child {
      text-align: start;
    }
    tbody tr {
      border-top: 1px solid var(--line);
    }
  `,
})
export class StandardPage {
  private readonly precaution = inject(PrecautionService);

  readonly kind = input<keyof typeof STANDARDS>('people');
  /**
   * By default there are no figures, and the summary shows "-" for them.
   */
  readonly figures = input<MaybeSignal<SchoolFigures>>({});

  /**
   * Templates can only use members of the class, not imported functions.
   */
  protected readonly isUnderstaffed = isUnderstaffed;
  protected readonly standard = computed((): Standard => STANDARDS[this.kind()]);
  protected readonly school = computed(() => toValue(this.figures()));
  /**
   * Undefined until the staffing or equipment data is there. The summary then says "-级学校".
   */
  private readonly ownGrade = computed(() => this.standard().gradeOf(this.school()));
  /**
   * `rules` is taken out of the object and called on its own, so the functions in `STANDARDS` must
   * not use `this`. For equipment it succeeds at once without data, because the criteria are
   * already in `figures`.
   */
  protected readonly rules = loaded(this.standard, ({ rules }) => rules(this.precaution));

  /**
   * With 900 students, 100 staff and 200 boarders, the equipment page begins with
   * 当前在校师生1000人，寄宿学生200人. The part about boarders is left out if their number is 0 or missing,
   * since `NaN > 0` is false.
   */
  protected readonly summary = computed((): Piece[] => {
    const { facts = {} } = this.school();
    const { boarders, demand } = this.standard();
    return [
      { text: '当前在校师生' },
      { text: `${peopleOf(facts) ?? '-'}`, colour: 'blue' },
      { text: '人' },
      ...(Number(facts.residentStudent) > 0
        ? [{ text: `，${boarders}` }, { text: `${facts.residentStudent}`, colour: 'blue' as const }, { text: '人' }]
        : []),
      ...demand({ text: gradeName(this.ownGrade()), colour: 'blue' }, this.school()),
    ];
  });

  /**
   * Criteria with the same grade share a card. The grade becomes a text first, so that 2 and "2"
   * are one group, and criteria without a grade are collected under "-". If a grade has several
   * criteria, the last one is shown, just as `content` uses the last match in its list.
   */
  protected readonly grades = computed(() => {
    const standard = this.standard();
    const school = this.school();
    // Empty until the rules are loaded. The guards then have no criteria and thus no grades, so
    // the template shows the load state.
    const rules = this.rules.data() ?? {};
    const groups = groupBy(standard.criteria(school, rules) ?? [], ({ schoolGrades = '-' }) => `${schoolGrades}`);
    return [...groups].map(([grade, criteria]) => ({
      name: gradeName(grade),
      criterion: criterionInWords(criteria.at(-1), standard),
      own: sameId(grade, this.ownGrade()),
      ...standard.content(grade, school, rules),
    }));
  });

  constructor() {
    // Injected here because `inject` doesn't work inside the callback of an effect.
    const util = inject(UtilService);
    // The request may be refused long after the constructor has run, so an effect waits for the
    // code and reports it.
    effect(() => {
      if (this.rules.refusalCode()) util.httpError(this.rules.refusalCode());
    });
  }

  /**
   * `withBureauStandard` gives its items the school's grade, so they count as the school's own
   * too.
   */
  protected isOwn({ school_grades }: EquipmentStandardItem): boolean {
    return sameId(school_grades, this.ownGrade());
  }

  /**
   * Needing 4 and having 2 is short. If either number is undefined, the comparison with `NaN` is
   * false and nothing turns red. `Number` matters because figures may be texts, and "10" is less
   * than "9" as a text.
   */
  protected isShort(item: EquipmentStandardItem): boolean {
    return this.isOwn(item) && Number(item.number) > Number(item.peizhi);
  }
}
