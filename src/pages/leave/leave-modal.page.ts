/*
 * Collects a reason, sends the cancellation and passes the reason back to the page that opened the
 * modal. An empty reason leads to an alert and leaves the modal open. After a success, the reason
 * is set as the page's result and the modal closes.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { FocusedDirective } from '../../directives/focused.directive';
import { LeaveService, type Leave } from './leave.service';

/** Asks for a reason and cancels a granted leave. Returns the reason. */
@Component({
  selector: 'app-leave-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FocusedDirective, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="撤销说明" />
    <ion-content>
      <div class="card padded">
        <textarea #text focused rows="10" aria-label="撤销说明" placeholder="请填写撤销请假的意见或说明"></textarea>
      </div>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="send.busy()" (click)="send.run(text.value)">确定</button>
    </ion-footer>
  `,
})
export class LeaveModalPage {
  readonly page = inject<Page<string>>(Page);
  readonly leave = input.required<Leave>();

  private readonly service = inject(LeaveService);
  private readonly util = inject(UtilService);

  protected readonly send = action(
    (remark: string) => {
      // Returns undefined instead of a promise, so no request is sent for an empty reason.
      if (!remark) return void this.util.ionAlert('请填写撤销原因');
      return this.service.cancel(this.leave(), remark);
    },
    {
      cover: '提交中',
      changes: 'leaveApro',
      // LeaveApprovalDetailPage takes this result as the sign that the leave was cancelled and
      // shows it as the remark. Without it, that page would keep showing the leave as granted.
      afterSuccess: (_, remark) => this.page.setResult(remark),
      done: () => {
        this.util.presentToast('操作成功');
        return this.page.close();
      },
    },
  );
}
