/*
 * Lists the officer's patrols and starts new ones by scanning the QR code of a position. A scanned
 * text passes through `scan`, the `signIn` action and `signInAt`, which has it decoded, checks it
 * and creates or finds the record; `openLog` then leads to the patrol. Rows and sign-ins share
 * `open`, which picks the form or the details by the sign-off. The list reloads whenever a change
 * of police sign-ins is published.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline, scanOutline } from 'ionicons/icons';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { whenChanged } from '../../core/requests/record-changes';
import type { QrcodeInfo } from '../../core/scan/qrcode.service';
import { formatTime } from '../../core/texts/days';
import { sameId } from '../../core/texts/texts';
import { RowOf } from '../../directives/row-of.directive';
import { POLICE_SIGNIN, PoliceService, mediaOf, pageFor, textOf, type PoliceSign } from './police.service';
import { SignPlace } from './sign-place.component';

// Registers the icons under the names that the template uses, such as "calendar-outline" for
// `calendarOutline`. Without this, `ion-icon` couldn't find them by name.
addIcons({ calendarOutline, scanOutline });

/**
 * A row has two forms. Until the sign-off, its heading is shaded and a button invites the officer
 * to fill in the log; afterwards, it shows the text, cut after six lines, and the media. The media
 * display is outside the row's button, so a tap on a picture doesn't also open the patrol.
 */
@Component({
  selector: 'app-sign-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, IonIcon, ListContent, MediaDisplayComponent, PageHeader, RowOf, SignPlace],
  template: `
    <ion-header heading="校警巡查">
      <button class="icon" aria-label="巡查记录" (click)="nav.push('PoliceSigninRecordPage')">
        <ion-icon name="calendar-outline" aria-hidden="true" />
      </button>
    </ion-header>
    <ion-content list empty="没有数据">
      <ng-template [rowOf]="list" let-sign>
        @let media = mediaOf(sign);
        <article class="card">
          <h2 class="block" [class.open]="!sign.signoutStatus">{{ formatTime(sign.createTime, DAY) }} 巡查记录</h2>
          <button class="block" (click)="open(sign)">
            <app-sign-place [sign]="sign">
              {{ formatTime(sign.createTime, DAY) }} {{ formatTime(sign.signDate, 'HH:mm') }} ~
              {{ formatTime(sign.signoutDate, 'HH:mm') }}
            </app-sign-place>
            @if (sign.signoutStatus) {
              <span class="soft">巡查情况：</span>
              <span class="text">{{ textOf(sign) || '未填写' }}</span>
            }
          </button>
          @if (!sign.signoutStatus) {
            <div class="block"><button class="second" (click)="open(sign)">填写今日巡查记录</button></div>
          } @else if (media.length) {
            <app-media-display assumeMedia [urls]="media" />
          }
        </article>
      </ng-template>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="signIn.busy()" (click)="scan()">
        <ion-icon name="scan-outline" aria-hidden="true" />扫码签到
      </button>
    </ion-footer>
  `,
  styles: `
    h2 {
      font-size: var(--normal);
    }
    .open {
      background: var(--line);
    }
    button.block {
      display: grid;
      gap: 4px;
      width: 100%;
      border-radius: 0;
      text-align: start;
    }
    .text {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 6;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    app-media-display {
      display: block;
      margin: 0 var(--edge) var(--edge);
    }
    .main {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 8px;
    }
    .main ion-icon {
      font-size: 22px;
    }
  `,
})
export class SignListPage {
  private readonly page = inject(Page);
  protected readonly nav = inject(NavService);
  private readonly police = inject(PoliceService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly DAY = 'yyyy年MM月dd日';
  protected readonly formatTime = formatTime;
  protected readonly mediaOf = mediaOf;
  protected readonly textOf = textOf;

  /**
   * There is no filter, so the key is constant. The last argument makes the pages count from 1, as
   * `PoliceService.list` expects.
   */
  protected readonly list = pagedList(
    () => undefined,
    (_, page) => this.police.list(page),
    1,
  );

  /**
   * `signInAt` returns `undefined` if it has already told the officer about a problem, so only the
   * remaining failures are left for the action to report.
   */
  protected readonly signIn = action((code: string) => this.signInAt(code), {
    cover: '签到中',
    changes: POLICE_SIGNIN,
    done: (sign) => this.openLog(sign),
  });

  constructor() {
    preloadPages(() => ['ScanPage', 'PoliceSigninAddPage', 'PoliceSigninDetailPage', 'PoliceSigninQrscanPage']);
    closeWhenRefused(this.list);
    // Covers the sign-in on this page as well as drafts and sign-offs on the log page, because all
    // of them name `POLICE_SIGNIN` as their change.
    whenChanged(
      () => POLICE_SIGNIN,
      () => void this.list.reload(),
    );
  }

  /**
   * If the scanner is closed without a code, nothing is sent.
   */
  protected async scan(): Promise<void> {
    const code = await this.nav.modal('ScanPage');
    if (code) await this.signIn.run(code);
  }

  protected open(sign: PoliceSign): void {
    void this.nav.push(pageFor(sign), { id: sign.id });
  }

  /**
   * Works in two requests: the platform decodes the text, then the service signs in at the
   * position found. The code is checked in between, so a foreign one never creates a record.
   */
  private async signInAt(text: string): Promise<Reply<PoliceSign> | undefined> {
    const code = await this.police.readCode(text);
    if (!code.ok) return code;
    const fault = this.faultOf(code.data);
    // `void` turns the result into `undefined`, which marks the problem as already reported.
    if (fault) return void this.util.ionAlert(`签到失败，${fault}`);
    // Both the data and its `params` exist here, since `faultOf` reports a fault without them.
    const { id, name } = code.data!.params;
    const reply = await this.police.signIn({ signPositionId: id, signPositionName: name });
    // A refusal gets its own alert with the advice to try again. Success and other failures go
    // back to the action.
    return reply.ok || !reply.refused ? reply : void this.util.ionAlert('签到失败，请重试');
  }

  /**
   * Returns the reason why a code can't be used, or `undefined` if it can. The order matters: the
   * first check also catches a missing code, which the default turns into an empty object, and the
   * second ensures that `params` is an object before the last one reads its id.
   */
  private faultOf(code: Partial<QrcodeInfo> = {}): string | undefined {
    if (code.scene !== 'report') return '请使用官方的二维码';
    if (typeof code.params !== 'object') return '二维码有误';
    // The code must belong to the same domain as the user's current selection in the profile.
    if (!sameId(code.domain, this.profile.currentRet()?.domain)) return '您不属于本区域用户';
    return code.params.id ? undefined : '区域二维码有误';
  }

  /** Opens a patrol after the sign-in. If the patrol is new, first shows a confirmation. */
  private async openLog(sign: PoliceSign): Promise<void> {
    // The officer may have left during the sign-in. Opening the log would then push it on top of
    // an unrelated page.
    if (!this.page.shown()) return;
    // Scanning the same position again on that day returns the existing record, which skips the
    // confirmation. If the confirmation is closed without a result, the officer stays on the list,
    // where the new patrol can be opened later.
    if (
      sign.firstRecord &&
      !sign.signoutStatus &&
      !(await this.nav.modal('PoliceSigninQrscanPage', { signData: sign }))
    )
      return;
    this.open(sign);
  }
}
