/*
 * Shows one club: its facts at the top and a paged list of its members below. The facts come from
 * the entry that the opening page passed in, and only the members are requested, by the id of that
 * entry. Each member carries personal details in one of two fields, so the template first picks
 * the right one and then reads the photo, phone and masked card number from it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { Avatar } from '../../components/rows/avatar.component';
import { formatTime } from '../../core/texts/days';
import { RowOf } from '../../directives/row-of.directive';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Entry } from './category';
import { DirectoryService, type ClubMember } from './directory.service';
import { Facts, type Fact } from './facts.component';
import { maskedNumber } from './values';

@Component({
  selector: 'app-club-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, Facts, ListContent, NamedPipe, PageHeader, RowOf],
  template: `
    <ion-header heading="社团信息详情" />
    <ion-content list empty="暂无成员">
      <section class="card">
        <h2>社团信息</h2>
        <app-avatar class="logo" [src]="item().logo" />
        <app-facts [facts]="facts()" />
      </section>
      <h2>成员信息</h2>
      <ng-template [rowOf]="members" let-member>
        @let details = detailsOf(member);
        <div class="row">
          <app-avatar [src]="details?.photo" />
          <span class="grow soft">
            <strong>{{ member.name | named }}</strong>
            <span>{{ details?.mobile }}</span>
            <span>{{ masked(details?.cardNum) }}</span>
          </span>
          <span class="tag" [class.green]="member.type !== 'STUDENT'">
            {{ member.type === 'STUDENT' ? '学生' : '教职工' }}
          </span>
        </div>
      </ng-template>
    </ion-content>
  `,
  styles: `
    h2 {
      padding: 12px var(--edge) 4px;
      font-size: var(--normal);
      font-weight: 600;
    }
    .logo {
      margin: 8px auto 12px;
      font-size: 30px;
    }
    .row {
      border-top: 1px solid var(--line);
      background: var(--surface);
      line-height: 22px;
    }
    .grow > * {
      display: block;
    }
    strong {
      color: var(--text);
    }
  `,
})
export class ClubPage {
  /**
   * The complete entry from the search list, not just an id. The facts are therefore as recent as
   * that list.
   */
  readonly item = input.required<Entry>();

  private readonly directory = inject(DirectoryService);
  /**
   * A template can reach only members of its class, so the imported function is made available
   * here.
   */
  protected readonly masked = maskedNumber;

  /**
   * Computed from `item`, so a new entry replaces all the facts. A missing `personCount` is shown
   * as "0人".
   */
  protected readonly facts = computed((): Fact[] => {
    const { name, content, manager, cardNum, mobile, personCount = 0, createTime } = this.item();
    return [
      ['社团名称：', name],
      ['社团形式：', content],
      ['组织人：', manager],
      ['证件号：', maskedNumber(cardNum)],
      ['联系电话：', mobile, 'phone'],
      ['人员数量：', `${personCount}人`],
      ['创建时间：', formatTime(createTime, 'yyyy/MM/dd')],
    ];
  });
  /**
   * The first function gives the key of the list and the second loads one page for it.
   * `clubMembers` asks for 10 rows per page.
   */
  protected readonly members = pagedList(
    () => this.item().id,
    (id, page) => this.directory.clubMembers(id, page),
  );

  /**
   * Each type other than `STUDENT`, even a missing one, counts as staff. The tag in the template
   * uses the same test, so label and details match. The result is undefined if the chosen field is
   * missing, hence the `?.` in the template.
   */
  protected detailsOf({ type, student, staff }: ClubMember): Partial<Entry> | undefined {
    return type === 'STUDENT' ? student : staff;
  }
}
