/*
 * Edits a leave in a draft and saves it through LeaveService. The draft takes its start values
 * from the inputs, the fields read and write it, and problem() and body() turn it into a message
 * or a request. The selected child ties these together, as it determines the approver shown and
 * the class and owner data that are saved. After a successful save, an old detail page is removed
 * from the stack before this page closes.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import { dateTime, readOnlyText, choiceFromList, media, radioChoice, text } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { ChildrenService } from '../../core/school/children.service';
import { sameId } from '../../core/texts/texts';
import { fixTime, mToMs, toPicker } from '../../core/texts/times';
import { CATEGORIES } from './leave';
import { LeaveService, picturesOf, type Leave, type LeaveDetail } from './leave.service';

/**
 * A missing time and 0 both give undefined, so the picker starts without a value.
 */
const toPickerTime = (seconds?: number) => (seconds ? toPicker(mToMs(seconds)) : undefined);
const timeField = (key: string, label: string, missing: string) => ({
  ...dateTime(key, label, missing),
  format: 'yyyy/MM/dd HH:mm',
});

/** Form for a parent to submit or resubmit a leave. */
@Component({
  selector: 'app-leave-add-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldForm, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="新建请假" />
    <ion-content>
      <app-field-form [fields]="fields()" [draft]="draft" />
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="submit.busy()" (click)="submit.run()">提交</button>
    </ion-footer>
  `,
})
export class LeaveAddPage {
  readonly page = inject<Page<void>>(Page);
  /** The leave to resubmit, with all its fields. */
  readonly obj = input<Leave>();
  /**
   * Passed separately because LeaveDetail holds the pictures beside the leave, not inside it.
   */
  readonly pics = input<LeaveDetail['picList']>();

  private readonly childrenService = inject(ChildrenService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(LeaveService);
  private readonly util = inject(UtilService);

  private readonly children = loaded(
    () => this.profile.currentRet()?.domainUserId ?? '',
    (parent) => this.childrenService.childrenOf(parent),
  );
  private readonly diseases = loaded(
    () => undefined,
    () => this.service.diseases(),
  );

  private readonly child = choiceFromList('userId', '请假学生', this.children, {
    missing: '请选择请假人',
    placeholder: '请选择您的孩子',
    none: '您还未绑定孩子账号',
  });
  /**
   * The function delays the read of selectedChild, which is initialized further down the class.
   * Without an owner's name, just 班主任 is shown.
   */
  private readonly approver = readOnlyText('审批人', () => `${this.selectedChild()?.owner?.name ?? ''}班主任`);
  private readonly start = timeField('startTime', '开始时间', '请选择请假开始时间');
  private readonly end = timeField('endTime', '结束时间', '请选择请假结束时间');
  private readonly category = radioChoice('vacateCategory', '请假类型', CATEGORIES);
  private readonly disease = choiceFromList('disease', '病症', this.diseases, { missing: '请选择病症' });
  private readonly cause = text('vacateCause', '请假事由', '请输入请假事由', '请输入请假事由', 50);
  private readonly pictures = { ...media('pictures', '图片', 9, false), assumeMedia: true };

  /**
   * The converted times and pictures come after the spread so that they replace the leave's raw
   * values. Other fields, such as vacateCause, start with the leave's value under the same key.
   */
  protected readonly draft = new Draft(() => {
    const leave = this.obj();
    const pictures = picturesOf(this.pics());
    return {
      record: { ...leave, pictures, startTime: toPickerTime(leave?.startTime), endTime: toPickerTime(leave?.endTime) },
    };
  });
  private readonly isSick = computed(() => this.draft.of(this.category)() === 'sickLeave');
  protected readonly fields = computed(() => [
    ...[this.child, this.approver, this.start, this.end, this.category],
    ...(this.isSick() ? [this.disease] : []),
    ...[this.cause, this.pictures],
  ]);
  /**
   * The draft gets the id as a string from the preselection below, so ids are compared with
   * sameId. The result is undefined until the children are loaded and one of them matches.
   */
  private readonly selectedChild = computed(() => {
    const id = this.draft.of(this.child)();
    return this.children.data()?.find((one) => sameId(one.id, id));
  });

  protected readonly submit = action(() => this.service.save(this.body(), this.draft.of(this.pictures)()), {
    validate: () => this.problem(),
    warn: (problem) => this.util.ionAlert(problem),
    cover: '提交中',
    changes: 'leaveApro',
    done: () => {
      this.util.presentToast('保存成功');
      // Finds the old page by its position below this one, so it has to run while this page is
      // still in the stack.
      this.removeOldDetail();
      this.page.closeSoon(undefined, 2000);
    },
    // A refusal needs an alert that the user reads, while other failures just get a toast.
    failed: ({ refused, message }) => (refused ? this.util.ionAlert(message) : this.util.presentToast(message)),
  });

  constructor() {
    // Preselects the first child, since most parents have only one.
    effect(() => {
      const [first] = this.children.data() ?? [];
      // A resubmitted leave keeps its own child, and a choice already made wins over the first
      // child. With untracked, the draft doesn't become a dependency, so a later choice by the
      // user doesn't run the effect again.
      if (first && !this.obj()) untracked(() => this.draft.of(this.child).update((chosen) => chosen || `${first.id}`));
    });
  }

  /**
   * Returns the selected child's data. If the children aren't loaded, returns the leave to resubmit, which also
   * contains this data.
   */
  private childData() {
    const child = this.selectedChild();
    const leave = this.obj();
    // A loaded list without a match gives undefined, which problem() reports as a missing choice.
    if (!child) return this.children.data() ? undefined : leave;
    // Maps the child to the property names of a leave: id becomes userId, and owner.userId becomes
    // ownerId. An empty ownerId makes problem() stop the submission.
    const { id: userId, classId = '', className = '', gradeId = '', gradeIdName = '', name = '', ...rest } = child;
    const { studentId: studentNo = '', owner } = rest;
    return { userId, classId, className, gradeId, gradeIdName, name, studentNo, ownerId: owner?.userId ?? '' };
  }

  /**
   * Returns the first problem found. The child comes first because the owner check needs its data.
   */
  private problem(): string | undefined {
    const { draft, start, end, cause } = this;
    const child = this.childData();
    if (!child?.userId) return draft.check([this.child]);
    if (!child.ownerId) return '班级未设置班主任';
    const missing = draft.check([start, end]);
    if (missing) return missing;
    // Equal times pass: 08:00 to 08:00 is accepted, but 08:01 to 08:00 on the same day isn't.
    if (draft.of(start)() > draft.of(end)()) return '请假开始时间不能大于结束时间';
    // The disease is checked just for sick leave, since its field is missing from the form
    // otherwise and the user couldn't fill it in.
    return draft.check(this.isSick() ? [this.disease, cause] : [cause]);
  }

  /**
   * The order matters: the child's data replaces that of the old leave, and the form's values
   * replace both. Other properties of a resubmitted leave are sent along, but its state goes back
   * to CREATED, for example from REFUSED.
   */
  private body() {
    const { draft } = this;
    const disease = draft.of(this.disease)();
    return {
      ...this.obj(),
      ...this.childData(),
      startTime: fixTime(draft.of(this.start)()),
      endTime: fixTime(draft.of(this.end)()),
      vacateCategory: draft.of(this.category)(),
      disease: this.diseases.data()?.find(({ id }) => sameId(id, disease))?.id ?? disease,
      vacateCause: draft.of(this.cause)(),
      state: 'CREATED' as const,
      processState: '',
    };
  }

  /** Removes the detail page of the resubmitted leave, so that the user returns to the list. */
  private removeOldDetail(): void {
    // With the stack LeavePage, LeaveDetailPage, LeaveAddPage, this page has index 2 and the page
    // below it index 1.
    const pages = this.nav.pages();
    const below = pages[pages.indexOf(this.page) - 1];
    // Without a LeavePage in the stack there is no list to return to, so the detail page stays.
    if (below?.name === 'LeaveDetailPage' && pages.some(({ name }) => name === 'LeavePage'))
      void this.nav.remove(below);
  }
}
