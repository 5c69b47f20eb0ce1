/*
 * Shows the last form of the appeal and lets the user photograph both sides of an identity card.
 * Each side has its own signal, which the template passes to `takePhoto`. The picture is kept in
 * it as a data URL, so it lives in memory as long as the page.
 */
import { ChangeDetectionStrategy, Component, inject, signal, type WritableSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircleOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { CAMERA } from '../../core/device/camera';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';

addIcons({ addCircleOutline });

/** Account appeal, third step: the account, the problem, and proof of the user's identity. */
@Component({
  selector: 'app-complaint-third-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, IonIcon, PageHeader],
  templateUrl: './complaint-third.page.html',
  styles: `
    .photos {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--gap);
    }
    .photos > button {
      display: grid;
      grid-template-columns: 100%;
      place-content: center;
      justify-items: center;
      gap: 8px;
      height: 120px;
      padding: 0;
      background: var(--ground);
      color: var(--text-soft);
      font-size: var(--small);
      overflow: hidden;
    }
    ion-icon {
      font-size: 32px;
    }
    img {
      width: 100%;
      height: 120px;
      object-fit: cover;
    }
  `,
})
export class ComplaintThirdPage {
  protected readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  private readonly camera = inject(CAMERA);

  /**
   * An empty string means that no photo has been taken. The signals are separate, so retaking one
   * side leaves the other alone.
   */
  protected readonly sides = [
    { caption: '手持身份证正面照', img: signal('') },
    { caption: '手持身份证背面照', img: signal('') },
  ];

  protected async takePhoto(img: WritableSignal<string>): Promise<void> {
    // `CAMERA` gives a function, so the camera is fetched only when a photo is wanted. A rejected
    // `photo()` becomes undefined and shares the path of a missing result.
    const photo = await (await this.camera()).photo().catch(() => undefined);
    // Returns before the signal is touched, so an earlier photo of this side survives a failed
    // attempt.
    if (!photo) return this.util.presentToast('获取图片失败');
    const reader = new FileReader();
    // The cast holds because `readAsDataURL` produces a string, never an `ArrayBuffer`. The signal
    // changes only when reading has finished, after this method has returned.
    reader.onload = () => img.set(reader.result as string);
    reader.readAsDataURL(photo);
  }
}
