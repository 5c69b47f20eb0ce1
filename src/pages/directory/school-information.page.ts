/*
 * Shows the facts about the school in two sections that start unfolded. The permission school:read
 * decides both whether a request is sent and which text explains an empty page. A loaded reply
 * goes through sectionsOf, which turns it into labelled rows for the template.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { ProfileService } from '../../core/profile.service';
import { DirectoryService, type SchoolFacts } from './directory.service';
import { Facts, type Fact } from './facts.component';

/**
 * A code that is not listed here leaves its row with an undefined value.
 */
const NATURES: Record<string, string> = { PUB: '公办', PRI: '民办' };

@Component({
  selector: 'app-school-information-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Facts, IonContent, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="学校信息" />
    <ion-content>
      @if (school.data(); as facts) {
        @for (section of sectionsOf(facts); track section.title) {
          <details class="card" open>
            <summary class="row unfolds">
              <h2 class="grow">{{ section.title }}</h2>
            </summary>
            <app-facts [facts]="section.facts" />
          </details>
        }
      } @else {
        <app-load-state [of]="school" [empty]="mayRead() ? '抱歉：学校未填写相关数据' : '抱歉：您无权限查看相关内容'" />
      }
    </ion-content>
  `,
  styles: `
    h2 {
      font-size: var(--normal);
      font-weight: 600;
    }
  `,
})
export class SchoolInformationPage {
  private readonly directory = inject(DirectoryService);
  private readonly profile = inject(ProfileService);
  protected readonly mayRead = computed(() => this.profile.checkPermission('school:read'));

  /**
   * Without the permission the loader reports success with no data. That leads to the load state
   * with the text about missing rights, and no request is sent.
   */
  protected readonly school = loaded(this.mayRead, async (mayRead) =>
    mayRead ? this.directory.school() : { ok: true, data: undefined },
  );

  constructor() {
    closeWhenRefused(this.school);
  }

  protected sectionsOf(school: SchoolFacts): { title: string; facts: Fact[] }[] {
    // The defaults replace absent counts, so a missing staffTotal reads "0人". nextSemester needs
    // none: Number(undefined) is NaN, which falls through to lastSemester. With a nextSemester of
    // 0 and a lastSemester of 850 the row reads "850人", and with "900" it reads "900人".
    const { staffTotal = 0, lastSemester = 0, nextSemester, residentStudent = 0 } = school;
    // The principal's id stands in when the name is missing or empty. The third element 'phone'
    // marks the rows that hold a telephone number.
    return [
      {
        title: '基础信息',
        facts: [
          ['学校全称', school.name],
          ['学校地址', school.address],
          ['办学性质', NATURES[school.natureOfRunning ?? '']],
          ['值班电话', school.dutyCalls, 'phone'],
        ],
      },
      {
        title: '人员概况',
        facts: [
          ['教职工总人数', `${staffTotal}人`],
          ['在校生人数', `${Number(nextSemester) || lastSemester}人`],
          ['住校生人数', `${residentStudent}人`],
          ['住校管理负责人', school.principal?.name || school.principalId],
          ['值班电话', school.principalDutyCalls, 'phone'],
        ],
      },
    ];
  }
}
