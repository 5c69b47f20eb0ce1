/*
 * Loads one dispute with `openRecord` and derives the state text and the visibility of the cancel
 * button from it. Cancelling asks for confirmation, then calls `revoke` with the page's id,
 * wrapped in `stepAction` together with the loaded record. When the page is shown again, the
 * record is reloaded, because the button depends on whether the dispute has been read in the
 * meantime.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines } from '../../components/records/lines.component';
import { stepAction } from '../../components/records/step-action';
import { UtilService } from '../../core/dialogs/util.service';
import { revoke } from '../../core/features/revoking';
import { Page, whenShown } from '../../core/navigation/page';
import { ApiService } from '../../core/requests/api.service';
import { Constants } from '../../core/texts/state-labels';
import { DISPUTE, readStateLabel } from './dispute';
import { openRecord } from './open-record';
import { Reported } from './reported.component';

/** The detail page of a dispute for its reporter, with a button to cancel the report. */
@Component({
  selector: 'app-dispute-mine-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, Lines, LoadStateComponent, PageHeader, Reported],
  template: `
    <ion-header [heading]="kind.texts.detail" />
    <ion-content>
      @if (record.data(); as data) {
        <app-reported [kind]="kind" [record]="data" />
        <div class="card padded"><app-lines [lines]="[['纠纷状态', state()]]" /></div>
      } @else {
        <app-load-state [of]="record" />
      }
    </ion-content>
    @if (mayCancel()) {
      <ion-footer class="actions">
        <button class="second" [disabled]="cancel.busy()" (click)="cancel.run()">撤销上报</button>
      </ion-footer>
    }
  `,
})
export class DisputeMinePage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();
  private readonly api = inject(ApiService);
  private readonly util = inject(UtilService);

  protected readonly kind = DISPUTE;
  protected readonly record = openRecord(
    () => DISPUTE,
    () => this.id(),
  );
  /**
   * A new dispute shows whether it has been read, 已查看 or 未查看, instead of its state. Other states
   * take their label from `Constants`.
   */
  protected readonly state = computed(() => {
    const record = this.record.data();
    return record?.state === 'CREATED' ? readStateLabel(record) : Constants[record?.state ?? ''];
  });
  /**
   * False until the record has loaded, and again once `readState` is set, even if the state is
   * still "CREATED".
   */
  protected readonly mayCancel = computed(() => {
    const record = this.record.data();
    return record?.state === 'CREATED' && !record.readState;
  });

  protected readonly cancel = stepAction(
    () => DISPUTE.id,
    this.record,
    async () => {
      // If the user declines, the function ends before `revoke`, so no request is sent.
      if (!(await this.util.ask({ header: '确定撤销？', cancel: '取消' }))) return undefined;
      return revoke(this.api, DISPUTE.id, this.id());
    },
    { cover: null, successText: '撤销成功' },
  );

  constructor() {
    whenShown(() => {
      // Without data there is nothing to refresh, so the page relies on the load that `openRecord`
      // started.
      if (this.record.data()) void this.record.reload();
    });
  }
}
