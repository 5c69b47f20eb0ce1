/*
 * Lets the user tick members for a task and closes the page with the result. `type` and `bullying`
 * pick a role, whose title becomes the heading and whose permission limits the request for
 * members. `PersonPicker` edits `selection`, which starts as a copy of `checkList`, so the caller
 * sees changes only through the value passed on closing.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { ApiService, type PagedRows } from '../../core/requests/api.service';
import { pagedList } from '../lists/paged-list';
import { PageHeader } from '../page/page-header.component';
import {
  PersonPicker,
  toSelection,
  type DomainUser,
  type PersonSelection,
  type Preselection,
} from './person-picker.component';

/** A task for which members are chosen. Only members with the `permission` are listed. */
interface Role {
  title: string;
  permission?: string;
}

/** The platform has no list of school police yet, so nobody can be chosen. */
const POLICE: Role = { title: '处理校警' };

const ROLES: Record<number, Role> = {
  0: { title: '巡查人员', permission: 'patrol:process' },
  1: { title: '处理负责人', permission: 'danger:process' },
  2: { title: '处理协办人', permission: 'danger:process' },
  3: { title: '验收人员', permission: 'danger:acceptance' },
  4: { title: '处理负责人', permission: 'equipment.record:process' },
  5: { title: '验收人员', permission: 'equipment.record:acceptance' },
  6: { title: '处理负责人', permission: 'dispute:process' },
  7: { title: '处理协办人', permission: 'dispute:process' },
  8: POLICE,
  9: { title: '巡查人员', permission: 'patrol:process' },
  10: { title: '巡查人员', permission: 'equipment.record:process' },
};
/**
 * The same number can mean another role than in `ROLES`: 3 is `POLICE` here but stands for
 * acceptance there.
 */
const BULLYING_ROLES: Record<number, Role> = {
  1: { title: '化解负责人', permission: 'bullying:dealwith' },
  2: { title: '化解协办人', permission: 'bullying:dealwith' },
  3: POLICE,
};

/**
 * Checked only in `submit`, so more persons can be ticked in the meantime.
 */
const MAX_PERSONS = 10;

/** Lets the user choose up to ten members for a role. Returns {} for nobody, and undefined if the user goes back. */
@Component({
  selector: 'app-user-select-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, PersonPicker],
  template: `
    <ion-header [heading]="role().title">
      <button class="link" (click)="submit()">完成</button>
    </ion-header>
    <ion-content>
      @if (itemCountText()) {
        <p class="soft" style="padding: 12px 16px 0">{{ itemCountText() }}</p>
      }
      <app-person-picker [persons]="persons" [(selection)]="selection" [disabledIds]="disabledIds()" />
    </ion-content>
  `,
})
export class UserSelectPage {
  readonly page = inject<Page<PersonSelection | { ids?: undefined }>>(Page);
  readonly type = input(0);
  /** Whether `type` is a number from `BULLYING_ROLES`. */
  readonly bullying = input(false);
  readonly checkList = input<Preselection>();
  readonly patrolArea = input<unknown[]>();
  readonly patrolCount = input(0);
  readonly disabledList = input<ReadonlySet<string>>();

  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  /**
   * An unknown `type` gives an empty heading and a role without a permission.
   */
  protected readonly role = computed(() => (this.bullying() ? BULLYING_ROLES : ROLES)[this.type()] ?? { title: '' });
  /**
   * Starts again from `checkList` if that input changes, discarding the ticks made so far.
   */
  protected readonly selection = linkedSignal(() => toSelection(this.checkList()));
  /** Initially chosen members can always be removed. */
  protected readonly disabledIds = computed(() => {
    // With 3 and 5 in `disabledList` and 5 chosen initially, only 3 stays disabled. Ids become
    // strings first, since a set would treat 5 and "5" as different.
    const held = new Set(toSelection(this.checkList()).ids.map(String));
    return new Set([...(this.disabledList() ?? [])].map(String).filter((id) => !held.has(id)));
  });
  protected readonly itemCountText = computed(() => {
    // Type 10 shows a count even if it is 0. Types 0 and 9 need `patrolArea`, where an empty array
    // still shows 0; other types show no text.
    if (this.type() === 10) return `已选择${this.patrolCount()}类设备`;
    if (!this.patrolArea() || ![0, 9].includes(this.type())) return '';
    return `已选择${this.patrolArea()?.length}个${this.type() === 0 ? '区域' : '二级指标'}`;
  });

  /** One page of 2000 persons is enough for most schools. */
  protected readonly persons = pagedList(
    () => this.role(),
    async (role, page) => {
      // Answers without a request. The comparison is by identity, so both role tables must refer
      // to the same `POLICE` object.
      if (role === POLICE) return { ok: true, data: null };
      const { permission } = role;
      // The school is read at each load and not in the query function above, so a change of school
      // alone doesn't restart the list.
      const query = { page, size: 2000, sort: 'name ASC', domain: this.profile.currentRet()?.domain, permission };
      return this.api.platform<PagedRows<DomainUser>>('/v1/domain/user/simpleSelect', query);
    },
  );

  protected submit(): void {
    const chosen = this.selection();
    // With eleven persons the page stays open and keeps the ticks, so the user can remove one.
    if (chosen.ids.length > MAX_PERSONS) this.util.presentToast(`最多只能选择${MAX_PERSONS}个选项`);
    else void this.page.close(chosen.ids.length ? chosen : {});
  }
}
