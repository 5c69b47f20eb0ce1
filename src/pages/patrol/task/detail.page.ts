/*
 * Loads a patrol task in two stages, first its facts and then its members and groups, which become
 * an `OpenTask`. On it, members enter answers, save drafts and go on to the result, and users with
 * the right to do so can replace the members. The task reads the member signals of this page, so a
 * change of members takes effect without building a new task. Drafts and refreshes both go through
 * `tasks.send`, while loading the facts again leads to a new `OpenTask`.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { parseScore } from '../../../components/finding/score';
import { RowStretches } from '../../../components/lists/row-stretches.component';
import { waitForUploads } from '../../../components/media/uploads';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { toSelection, type PersonSelection } from '../../../components/pickers/person-picker.component';
import { grantedRights } from '../../../core/account/rights';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page, whenNotificationTapped } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { action } from '../../../core/requests/action';
import type { Reply } from '../../../core/requests/api.service';
import { RecordChanges, whenChanged } from '../../../core/requests/record-changes';
import { accAdd } from '../../../core/texts/texts';
import type { PatrolMember, PatrolTask } from '../patrol';
import type { Answer } from './answer';
import { AnswerList } from './answer-list.component';
import { OpenTask } from './open-task';
import { RiskItem } from './risk-item.component';
import { steps } from './steps';
import { TaskFacts } from './task-facts.component';
import type { Group } from './task-kind';
import { TaskService } from './task.service';

/** Page on which the members of a patrol task enter their answers. */
@Component({
  selector: 'app-patrol-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AnswerList, IonContent, IonFooter, LoadStateComponent, PageHeader, RiskItem, RowStretches, TaskFacts],
  templateUrl: './detail.page.html',
})
export class PatrolDetailPage {
  readonly page = inject<Page>(Page);
  readonly id = input.required<string>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly recordChanges = inject(RecordChanges);
  private readonly tasks = inject(TaskService);
  private readonly util = inject(UtilService);

  private readonly members = signal<readonly PatrolMember[]>([]);
  protected readonly facts = loaded(
    () => this.id(),
    (id) => this.tasks.read(id),
  );
  /** Loaded after `facts`, which the page shows in the meantime: loading the answers about many devices takes long. */
  protected readonly task = loaded(
    () => this.facts.data(),
    (facts) => this.open(facts),
  );
  protected readonly steps = steps(() => this.task.data() ?? undefined);
  /**
   * Gives 0 while the task isn't loaded or has no done answers.
   */
  protected readonly score = computed(() =>
    (this.task.data()?.doneAnswers() ?? []).reduce((sum, { point }) => accAdd(sum, parseScore(point())), 0),
  );

  private readonly rights = grantedRights(() => 'patrol', ['update']);
  /**
   * Waits for the task and not only for the facts, because `members` is first filled while the
   * task is opened.
   */
  protected readonly mayChooseMembers = computed(
    () => !!this.task.data() && this.facts.data()?.state === 'NEW' && this.rights().has('update'),
  );
  protected readonly choosingMembers = signal(false);
  private readonly chosenMembers = signal<PersonSelection | undefined>(undefined);
  /** The stored members or, after a choice, the leader and the chosen ones. */
  protected readonly shownMembers = computed<readonly PatrolMember[]>(() => {
    // With leader A and member B stored and C chosen, the list is A and C. A stays even though the
    // choice doesn't contain the leader. Ids and names of the choice are paired by position.
    const chosen = this.chosenMembers();
    const members = this.members();
    if (!chosen) return members;
    return [
      ...members.filter(({ type }) => type === 'LEADER'),
      ...chosen.ids.map((userId, at) => ({ userId, type: 'MEMBER' as const, user: { name: chosen.names[at] } })),
    ];
  });
  /**
   * Both actions are declared further down, which works because a computed signal runs only when
   * it is read.
   */
  protected readonly savingMembers = computed(() => this.saveMembers.busy() || this.saveDraftAndMembers.busy());
  /** Whether the user is a member. False while the user's removal is being saved, because new input would be lost. */
  private readonly isMember = computed(() => {
    // While the user is still choosing, the stored members alone decide, so leaving oneself out
    // doesn't lock the answers yet. Once saving starts, `choosing` turns false and the user must
    // be in the shown list too.
    const choosing = this.choosingMembers() && !this.savingMembers();
    return this.isIn(this.members()) && (choosing || this.isIn(this.shownMembers()));
  });
  /**
   * Takes the last leader if several are stored, and is empty if there is none or the name is
   * missing.
   */
  protected readonly leader = computed(
    () => this.members().findLast(({ type }) => type === 'LEADER')?.user?.name ?? '',
  );

  private readonly afterSavingMembers = {
    changes: 'patrol' as const,
    // The stored members are read before the choice is dropped. The other way round, the list
    // would show the former members until the reply arrives.
    done: async () => {
      const members = await this.readMembers();
      this.choosingMembers.set(false);
      // If the stored members can't be read, the chosen ones stay visible.
      if (members.ok) this.chosenMembers.set(undefined);
      else this.util.presentLoadFailure(members.message);
      // Discards the input of a user who is no longer a member.
      if (!this.isMember() && this.task.data()?.changed()) void this.task.reload();
    },
  };
  private readonly saveMembers = action(() => this.changeMembers(), {
    // With a cover, `action` would first wait for uploads, but this request sends no files.
    cover: null,
    ...this.afterSavingMembers,
  });
  /** Saves a draft and then the members, even if the user leaves the page in between. */
  private readonly saveDraftAndMembers = action(
    async () => {
      // The draft goes first, because users who have removed themselves can only read the task. If
      // it fails or gives no reply, the members aren't changed.
      const saved = await this.sendDraft();
      return saved?.ok ? this.changeMembers() : saved;
    },
    { cover: '保存中', ...this.afterSavingMembers },
  );

  private readonly saveDraft = action(() => this.sendDraft(), {
    cover: '保存中',
    done: () => this.page.close(),
  });

  constructor() {
    // Runs again when `editable` changes, so the question is registered only while there is
    // something to edit.
    effect(() => this.page.askBeforeLeaving(this.task.data()?.editable() ? () => this.mayLeave() : undefined));
    waitForUploads(
      () => this.task.data()?.currentFindings() ?? [],
      (finding) => this.show(this.task.data()!.answers.find((answer) => answer.currentFinding() === finding)!),
    );
    // The result is shown on a page pushed from here, so the facts are loaded again once this page
    // is visible after a submission. `untracked` keeps signals read by `reload` from triggering
    // this effect.
    effect(() => {
      if (this.page.shown() && this.task.data()?.submitted()) untracked(() => void this.facts.reload());
    });
    whenChanged(
      () => 'patrol',
      () => {
        // A submission whose reply was lost may have closed the task.
        if (this.task.data()?.unconfirmedSubmission) void this.refreshTask();
      },
    );
    // With unsaved changes, newer answers are merged into the open task. Loading the facts again
    // would build a new task without them, so that is done only when there is nothing to lose.
    whenNotificationTapped(() => {
      const task = this.task.data();
      if (task?.editable() && task.changed()) void this.refreshTask();
      else void this.facts.reload();
    });
    effect(() => {
      const why = this.task.data()?.closedReason();
      if (!why) return;
      // If this page hears of the change too, `refreshTask` returns at once, because the task
      // already has its reason for being closed.
      untracked(() => this.recordChanges.publish('patrol'));
      this.util.presentAlert(`${why}。未上报的问题请另行上报`);
    });
  }

  protected async chooseMembers(): Promise<void> {
    // Gives `false` while members are being saved, so the choice can't change under a running
    // request. A modal closed without a result keeps the earlier choice.
    const chosen = !this.savingMembers() && (await this.nav.modal('UserSelectPage', { type: 0 }));
    if (chosen) this.chosenMembers.set(toSelection(chosen));
  }

  /**
   * Saves the chosen members. Users who remove themselves can only read the task afterwards, so they are first asked
   * whether to save their answers.
   */
  protected async saveChosen(): Promise<void> {
    // With nobody chosen, choosing ends without a request.
    if (!this.chosenMembers()?.ids.length) return this.stopChoosing();
    const open = this.task.data();
    // There are three outcomes. `true` saves the draft and then the members, `false` saves the
    // members only, and `undefined`, from a question without an answer, does nothing. Users who
    // changed no answers or who stay members aren't asked and get `false`.
    const save =
      !!open?.changed() &&
      !this.isIn(this.shownMembers()) &&
      (await this.askToSave('更换巡查人员后，您只能查看该任务', open.hasExtras()));
    if (save) await this.saveDraftAndMembers.run();
    else if (save === false) await this.saveMembers.run();
  }

  protected failuresIn({ answers }: Group): number {
    return answers.filter((answer) => answer.fails()).length;
  }

  protected openGroup(task: OpenTask, group: Group): void {
    void this.nav.push('PatrolDeviceListPage', { task, group });
  }

  protected async showProgress(task: OpenTask): Promise<void> {
    const group = await this.nav.open('PatrolProgressPage', { task });
    if (group) this.steps.goTo(group);
  }

  protected async showResult(task: OpenTask): Promise<void> {
    // Only an editable task has to be complete; a read-only one goes straight to its result.
    if (task.editable()) {
      const ready = await this.page.readyToSend(
        () => task.firstIncomplete()?.message,
        (message) => {
          this.util.presentAlert(message);
          this.show(task.firstIncomplete()!.answer);
        },
      );
      if (!ready) return;
    }
    // The page name is put together at run time, so each `kind.page` needs a page of that name
    // with `CheckPage` added.
    await this.nav.push(`${task.kind.page}CheckPage`, { task });
  }

  private async open(facts?: PatrolTask | null): Promise<Reply<OpenTask | undefined>> {
    if (!facts) return { ok: true, data: undefined };
    // Both requests run at the same time. If both fail, the failure of the groups is the one
    // returned.
    const [members, groups] = await Promise.all([this.readMembers(), this.tasks.groups(facts, this.page.isOpen)]);
    if (!groups.ok) return groups;
    if (!members.ok) return members;
    // Not awaited, so the task opens without waiting for it.
    void this.tasks.tellApart(groups.data);
    // Passes the signals themselves and not their values, so the task sees later changes of the
    // members.
    return { ok: true, data: new OpenTask(facts, groups.data, this.members, this.isMember, this.page) };
  }

  private isIn(members: readonly PatrolMember[]): boolean {
    return members.some(({ userId }) => this.profile.isMine(userId));
  }

  /**
   * A successful reply without data counts as no members, while a failed read keeps the former
   * list.
   */
  private async readMembers(): Promise<Reply<unknown>> {
    const reply = await this.tasks.members(this.id());
    if (reply.ok) this.members.set(reply.data ?? []);
    return reply;
  }

  /** Loads other members' newer answers and whether the task is closed. Keeps the user's input. */
  private async refreshTask(): Promise<void> {
    const task = this.task.data()!;
    if (task.closedReason()) return;
    // The callback saves no answers. It resolves to `undefined`, so a missing reply is no failure
    // here.
    const found = await this.tasks.send(task, () => Promise.resolve(undefined));
    if (found && !found.ok) this.util.presentLoadFailure(found.message);
  }

  private async mayLeave(): Promise<boolean> {
    const task = this.task.data()!;
    const hasExtras = task.hasExtras();
    const why = task.closedReason();
    // Comes before the question about a draft, so a closed task is never offered one.
    if (why) return this.util.ask({ message: `${why}，确定离开？`, cancel: '取消' });
    if (!hasExtras && !task.shouldOfferDraft()) return true;
    const save = await this.askToSave('保存后下次进入可继续巡查剩余项', hasExtras);
    // `saveDraft` closes the page after a success.
    if (save) void this.saveDraft.run();
    // Only an explicit "no" lets the user leave at once. After "yes" the page stays until the
    // draft is stored, and without an answer it stays open.
    return save === false;
  }

  private async changeMembers(): Promise<Reply<unknown>> {
    // `saveChosen` starts a request only if somebody is chosen, so the choice is set here.
    const reply = await this.tasks.changeMembers(this.id(), this.chosenMembers()!.ids);
    // After a lost reply, the new members may be stored, so they stay visible.
    if (!reply.ok && reply.refused) {
      // After a refusal the choice is dropped, which also makes `isMember` follow the stored
      // members again.
      this.stopChoosing();
      void this.readMembers();
    }
    return reply;
  }

  private async sendDraft(): Promise<Reply<unknown> | undefined> {
    const task = this.task.data()!;
    const reply = await this.tasks.send(task, () => this.tasks.saveDraft(task, task.kind.draftAnswers(task.groups)));
    // Done only after a success, so that after a failure the answers still count as changed and
    // the user is asked again.
    if (reply?.ok) task.answers.forEach((answer) => answer.markSaved());
    return reply;
  }

  private askToSave(why: string, hasExtras: boolean): Promise<boolean | undefined> {
    const message = `${why}${hasExtras ? '，其他问题和巡查建议不会保存' : ''}`;
    return this.util.askYesOrNo(message, { header: '是否保存已完成项', yes: '保存', no: '不保存' });
  }

  private show(answer: Answer): void {
    const task = this.task.data()!;
    const group = task.groups.find(({ answers }) => answers.includes(answer))!;
    // Unfolds the group and goes to the step before the answer is asked to scroll, because it
    // needs a visible row.
    group.folded.set(false);
    this.steps.show(answer);
    answer.show();
    // The answers about devices are on a page of their own, so that one is opened as well.
    if (task.facts.patrolType === 'DEVICE') this.openGroup(task, group);
  }

  protected stopChoosing(): void {
    this.choosingMembers.set(false);
    this.chosenMembers.set(undefined);
  }
}
