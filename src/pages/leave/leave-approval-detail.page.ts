/*
 * Loads one leave by its id and lets a user with the right permission approve, refuse or cancel
 * it. A decision is confirmed in a dialog and sent from here, whereas a cancellation is sent by
 * LeaveModalPage, which hands back the reason. Both paths end in showAndClose(), which puts the
 * new state into the local copy of the leave and closes the page after a delay. The state of that
 * copy determines which controls the template offers.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { LeaveView } from './leave-view.component';
import { LeaveService, type Leave } from './leave.service';
import { openedLeave } from './opened-leave';

/**
 * The keys are also the states that can be sent as a decision, because the Decision type is
 * derived from them. A new decision therefore needs a question here.
 */
const QUESTIONS = { PASSED: '确认同意本次请假申请吗？', REFUSED: '确认拒绝本次请假申请吗？' };
type Decision = keyof typeof QUESTIONS;

/** Detail page for the head teacher, who decides on a leave or cancels a granted one. */
@Component({
  selector: 'app-leave-approval-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, LeaveView, LoadStateComponent, PageHeader],
  template: `
    @let detail = shown();
    @let state = detail?.vacateInfo?.state;
    <ion-header heading="请假详情" />
    <ion-content>
      @if (detail && state) {
        <app-leave-view viewer="approver" [detail]="detail" />
        @if (state === 'CREATED' || state === 'APPROVALING') {
          <label class="card padded">
            <span class="soft">审批意见（选填）：</span>
            <textarea
              #text
              maxlength="200"
              rows="3"
              placeholder="请填写审批意见"
              [value]="opinion()"
              (input)="opinion.set(text.value)"
            ></textarea>
          </label>
        }
      } @else {
        <app-load-state [of]="opened" />
      }
    </ion-content>
    @if (detail && state === 'CREATED' && may().audit) {
      <ion-footer class="actions">
        <button class="second" [disabled]="decision.busy()" (click)="decide(detail.vacateInfo, 'REFUSED')">拒绝</button>
        <button class="main" [disabled]="decision.busy()" (click)="decide(detail.vacateInfo, 'PASSED')">通过</button>
      </ion-footer>
    } @else if (detail && state === 'PASSED' && may().cancel && !page.leaving()) {
      <ion-footer class="actions">
        <button class="second" (click)="cancel(detail.vacateInfo)">撤销</button>
      </ion-footer>
    }
  `,
  styles: `
    label {
      display: grid;
      gap: 8px;
    }
  `,
})
export class LeaveApprovalDetailPage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(LeaveService);
  private readonly util = inject(UtilService);

  /**
   * Passes the signal itself, not its value, because a required input can't be read yet while the
   * class is being constructed.
   */
  protected readonly opened = openedLeave(this.id);
  /** The loaded leave, updated with the user's decision or cancellation. */
  protected readonly shown = linkedSignal(() => this.opened.data());
  /**
   * Kept outside the textarea because the opinion is needed again after the request, when it
   * becomes the remark of the displayed leave.
   */
  protected readonly opinion = signal('');
  protected readonly may = computed(() => ({
    audit: this.profile.checkPermission('leaveApro:audit'),
    cancel: this.profile.checkPermission('leaveApro:cancel'),
  }));

  protected readonly decision = action(
    (leave: Leave, state: Decision) => this.service.decide(leave, state, this.opinion()),
    {
      cover: '提交中',
      changes: 'leaveApro',
      // Receives the arguments of run() after the result, so it works with the same leave and
      // state that were sent.
      done: (_, leave, state) => {
        this.util.presentToast('操作成功');
        this.showAndClose({ ...leave, state, remark: this.opinion() });
      },
    },
  );

  constructor() {
    // The modal is reachable just through the cancel button, so it isn't preloaded for users
    // without that right.
    preloadPages(() => (this.may().cancel ? ['LeaveModalPage'] : []));
  }

  protected async decide(leave: Leave, state: Decision): Promise<void> {
    const sure = await this.util.ask({ header: '操作确认', message: QUESTIONS[state], cancel: '取消' });
    if (sure) await this.decision.run(leave, state);
  }

  /**
   * The modal sends the request itself, so a returned remark means that the leave is already
   * cancelled. If the modal closes without one, nothing changes here.
   */
  protected async cancel(leave: Leave): Promise<void> {
    const remark = await this.nav.modal('LeaveModalPage', { leave });
    if (remark) this.showAndClose({ ...leave, state: 'RETURN', remark });
  }

  /**
   * Shows the new state without loading the leave again. After an approval the state is PASSED,
   * for which the template would offer the cancel button to users with that right, hence its check
   * of page.leaving(). Updating shown leaves the data in opened as it was loaded.
   */
  private showAndClose(vacateInfo: Leave): void {
    this.shown.update((detail) => detail && { ...detail, vacateInfo });
    this.page.closeSoon(undefined, 2000);
  }
}
