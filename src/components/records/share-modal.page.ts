/*
 * Shows ways to pass on the link to a report after it was sent. The buttons hand the data in
 * `params` to the WeChat or clipboard service. A successful WeChat share closes the page, as does
 * the cancel button; after a failed share or a copy it stays open, so that another way can be
 * chosen.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chatbubblesOutline, linkOutline, peopleCircleOutline } from 'ionicons/icons';
import { WechatService } from '../../core/account/wechat.service';
import { ClipboardService } from '../../core/dialogs/clipboard.service';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';

// The template finds these icons by their names in kebab case, such as `link-outline` for
// `linkOutline`, so both must change together.
addIcons({ chatbubblesOutline, linkOutline, peopleCircleOutline });

/** The public web page of a report. */
export interface SharedPage {
  title: string;
  abstracts: string;
  /**
   * The only field that copying uses; WeChat gets all three.
   */
  url: string;
}

/** Offers to share a report that was just sent. Not in use yet. */
@Component({
  selector: 'app-share-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <h1>上报成功</h1>
    <p class="soft">建议分享给更多的好友</p>
    <div class="ways">
      <button (click)="shareWechat()"><ion-icon name="chatbubbles-outline" aria-hidden="true" />微信好友</button>
      <button (click)="shareQQ()"><ion-icon name="people-circle-outline" aria-hidden="true" />QQ好友</button>
      <button (click)="copyToClipboard()"><ion-icon name="link-outline" aria-hidden="true" />复制链接</button>
    </div>
    <button class="second" (click)="page.close()">取消</button>
  `,
  styles: `
    :host {
      display: block;
      padding: 24px;
      text-align: center;
    }
    .ways {
      display: flex;
      justify-content: space-between;
      margin: 20px 0;
    }
    .ways button {
      display: grid;
      justify-items: center;
      gap: 6px;
      padding: 8px;
      font-size: var(--small);
    }
    ion-icon {
      color: var(--blue);
      font-size: 36px;
    }
  `,
})
export class ShareModalPage {
  readonly page = inject<Page<void>>(Page);
  /**
   * The empty defaults let the handlers read the fields even if no value was passed.
   */
  readonly params = input<SharedPage>({ title: '', abstracts: '', url: '' });

  private readonly clipboard = inject(ClipboardService);
  private readonly util = inject(UtilService);
  private readonly wechat = inject(WechatService);

  protected async shareWechat(): Promise<void> {
    // The spread copies the fields into a new object, so adding `type` leaves the input's value as
    // it is.
    const shared = await this.wechat.shareWechat({ ...this.params(), type: 'session' });
    // Without WeChat, `WechatService` has already shown a message.
    if (!shared) return this.wechat.hasWechat() ? this.util.presentToast('分享失败') : undefined;
    // Reached only after a successful share, since the line above returns in every other case.
    this.util.presentToast('分享成功');
    await this.page.close();
  }

  protected shareQQ(): void {
    this.util.presentAlert('敬请期待');
  }

  protected copyToClipboard(): void {
    // Not awaited, so the handler returns at once and the page stays open.
    void this.clipboard.copyToClipboard(this.params().url);
  }
}
