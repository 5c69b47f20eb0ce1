/*
 * Shows a parent one leave, loaded by its id, and offers the steps that its state allows.
 * Withdrawing sends a request from here and then closes the page, while resubmitting just opens
 * LeaveAddPage with the leave and its pictures. Both use the same confirmation dialog, and both
 * buttons are disabled while a withdrawal is running.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { LeaveView } from './leave-view.component';
import { LeaveService, type Leave, type LeaveDetail } from './leave.service';
import { openedLeave } from './opened-leave';

/** The detail page for the parent, who can withdraw or resubmit a leave. */
@Component({
  selector: 'app-leave-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, LeaveView, LoadStateComponent, PageHeader],
  template: `
    @let detail = opened.data();
    @let state = detail?.vacateInfo?.state;
    <ion-header heading="请假详情" />
    <ion-content>
      @if (detail && state) {
        <app-leave-view viewer="applicant" [detail]="detail" />
      } @else {
        <app-load-state [of]="opened" />
      }
    </ion-content>
    @if (detail && (state === 'CREATED' || state === 'REFUSED' || state === 'RETURN')) {
      <ion-footer class="actions">
        @if (state === 'CREATED') {
          <button class="second" [disabled]="withdrawal.busy()" (click)="withdraw(detail.vacateInfo)">撤销</button>
        }
        <button class="main" [disabled]="withdrawal.busy()" (click)="resubmit(detail)">重新提交</button>
      </ion-footer>
    }
  `,
})
export class LeaveDetailPage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();

  private readonly nav = inject(NavService);
  private readonly service = inject(LeaveService);
  private readonly util = inject(UtilService);

  /**
   * Takes the input signal rather than its value, which isn't set yet during construction.
   */
  protected readonly opened = openedLeave(this.id);

  /**
   * Reports the change as leaveApro, the key for which the list page watches in order to reload.
   */
  protected readonly withdrawal = action((leave: Leave) => this.service.withdraw(leave), {
    cover: null,
    changes: 'leaveApro',
    done: () => {
      this.util.presentToast('撤销成功');
      this.page.closeSoon(undefined, 2000);
    },
    failed: ({ refused, message }) => (refused ? this.util.ionAlert(message) : this.util.presentToast(message)),
  });

  constructor() {
    // Resubmitting is possible from several states, so the form is loaded ahead for any leave.
    preloadPages(() => ['LeaveAddPage']);
  }

  protected async withdraw(leave: Leave): Promise<void> {
    if (await this.confirm('确定要撤销本次请假申请吗？')) await this.withdrawal.run(leave);
  }

  /**
   * A refused leave goes to the form without a question, because || skips the dialog. For CREATED
   * and RETURN the user has to confirm first. No request is sent at this point, so leaving the
   * form without submitting keeps the leave as it is.
   */
  protected async resubmit({ vacateInfo, picList }: LeaveDetail): Promise<void> {
    const sure = vacateInfo.state === 'REFUSED' || (await this.confirm('重新提交后，当前审批单将自动撤销，确定继续？'));
    // The names obj and pics have to match the inputs of LeaveAddPage.
    if (sure) await this.nav.push('LeaveAddPage', { obj: vacateInfo, pics: picList });
  }

  /**
   * Resolves to the user's answer, and callers go on just when it is truthy.
   */
  private confirm(message: string): Promise<boolean> {
    return this.util.ask({ header: '操作确认', message, cancel: '取消' });
  }
}
