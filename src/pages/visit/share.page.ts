/*
 * Shows an invitation with its status and a QR code, and saves the page as a picture. The order is
 * read by `id` as the host sees it, and `passOf` turns it into a `Pass` with everything the
 * template draws. An empty `textAbove` hides the code, the texts and the save button together, so
 * only the status tag remains. Saving takes a shot of the page, hands it to the capture service
 * and has the page closed when done.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { pageShot } from '../../core/device/pictures';
import { UtilService } from '../../core/dialogs/util.service';
import { CaptureService } from '../../core/files/capture.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { formatTime } from '../../core/texts/days';
import { STATUSES, validUntil } from './visit';
import { VisitService, type VisitOrder } from './visit.service';

interface Pass {
  /**
   * A number even if the service sent text, so that `passOf` and `textsOf` can compare it
   * strictly.
   */
  status: number;
  textAbove: string;
  textBelow: string;
  valid: boolean;
  /** The QR code as an SVG path. */
  path: string;
  /** The width of the QR code in squares. */
  size: number;
}

/** An invitation's QR code, to save as a picture for the guest. No page opens this one yet. */
@Component({
  selector: 'app-visit-share-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="邀请详情" />
    <ion-content>
      @if (pass.data(); as pass) {
        @let status = statuses[pass.status];
        <section id="shotArea" class="card padded">
          <strong class="tag" [class]="status?.colour">{{ status?.badge }}</strong>
          @if (pass.textAbove) {
            <p>{{ pass.textAbove }}</p>
            <svg
              role="img"
              shape-rendering="crispEdges"
              [attr.aria-label]="pass.valid ? '二维码' : '二维码已失效'"
              [class.invalid]="!pass.valid"
              [attr.viewBox]="'0 0 ' + pass.size + ' ' + pass.size"
            >
              <path [attr.d]="pass.path" />
            </svg>
            <p class="soft">{{ pass.textBelow }}</p>
          }
        </section>
      } @else {
        <app-load-state [of]="pass" />
      }
    </ion-content>
    @if (pass.data()?.textAbove) {
      <ion-footer class="actions">
        <button class="main" [disabled]="save.busy()" (click)="save.run()">点击保存</button>
      </ion-footer>
    }
  `,
  styles: `
    section {
      display: grid;
      gap: var(--edge);
      justify-items: center;
      text-align: center;
    }
    .tag {
      padding: 4px 12px;
      font-size: var(--normal);
    }
    p {
      white-space: pre-line;
    }
    svg {
      width: min(100%, 280px);
    }
    .invalid {
      fill: var(--line);
    }
  `,
})
export class VisitSharePage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();

  private readonly capture = inject(CaptureService);
  private readonly service = inject(VisitService);
  private readonly util = inject(UtilService);

  protected readonly statuses = STATUSES;
  /**
   * An order that is missing or has no status gives `null` in a reply that is still ok, and the
   * template then shows the load state instead of a card. Only a refused reply gets the message
   * set here; other failures keep their own.
   */
  protected readonly pass = loaded(this.id, async (id): Promise<Reply<Pass | null>> => {
    const reply = await this.service.read('host', id);
    if (reply.ok) return { ok: true, data: reply.data?.visitorStatus == null ? null : await passOf(reply.data) };
    return reply.refused ? { ...reply, message: '获取数据失败，请返回重试' } : reply;
  });
  protected readonly save = action(
    async (): Promise<Reply<void> | undefined> => {
      // A failed shot is logged and becomes undefined, so it ends in the alert below rather than
      // in a thrown error.
      const picture = await pageShot().catch((error) => void console.debug('picture:', error));
      if (!picture) return void this.util.ionAlert('不支持您的手机系统');
      // Only a picture that `downloadPhoto` confirms gives an ok reply. Otherwise the result is
      // undefined, as after the alert.
      return (await this.capture.downloadPhoto(picture)) ? { ok: true, data: undefined } : undefined;
    },
    { cover: null, done: () => this.page.close() },
  );
}

async function passOf(order: VisitOrder): Promise<Pass> {
  const status = Number(order.visitorStatus);
  const end = validUntil(order);
  // An arrived guest (2) keeps a valid code however late it is, because it is needed to sign out.
  // An expected guest (1) has until half an hour after `orderTime`: for 10:00 the code works at
  // 10:29 and no longer at 10:30. Without `orderTime`, `end` is NaN, the comparison is false and
  // the code counts as invalid.
  const valid = status === 2 || (status === 1 && end > Date.now());
  // Imported here so that the QR library is loaded only when a pass is built.
  const { encode } = await import('uqr');
  const { data, size } = encode(valid ? (order.orderQrCode ?? '') : '二维码已失效', { ecc: 'L' });
  // Each dark square becomes a closed 1×1 path at its column and row: x = 3, y = 0 gives `M3
  // 0h1v1h-1z`. Light squares add nothing. The view box counts in the same units, so the drawing
  // scales to any width.
  const path = data.flatMap((row, y) => row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : ''))).join('');
  return { status, valid, path, size, ...textsOf(status, valid, formatTime(end, 'yyyy-MM-dd HH:mm')) };
}

function textsOf(status: number, valid: boolean, end: string): Pick<Pass, 'textAbove' | 'textBelow'> {
  const textAbove = valid
    ? '到访时，请向门岗保安出示二维码，\n扫码核验信息后即可入校或签离。'
    : '您未按预约的时间扫码来访，二维码已失效，\n您可以再次进行预约。';
  // Status 5 can share the texts of 1 because `valid` is false for it, which has already chosen
  // the "expired" sentence. An order with status 1 whose time has run out gets that sentence too.
  // Statuses without a case, such as 0 or 6, get empty texts and so show no code.
  switch (status) {
    case 1:
    case 5:
      return { textAbove, textBelow: `二维码签到有效期：${end}\n（请在有效期前扫码核验到访）` };
    case 2:
      return { textAbove, textBelow: '离校时请使用二维码签离\n（签离后二维码失效）' };
    case 3:
      return { textAbove: '您已经签离，欢迎下次来访。', textBelow: '二维码已失效' };
    default:
      return { textAbove: '', textBelow: '' };
  }
}
