import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cameraReverseOutline, flash, flashOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { SCANNER } from '../../core/device/scanner';
import { PermissionService } from '../../core/dialogs/permission.service';
import { Page } from '../../core/navigation/page';

addIcons({ cameraReverseOutline, flash, flashOutline });

/** Scans a QR code and returns its text. */
@Component({
  selector: 'app-scan-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, PageHeader],
  template: `
    <ion-header heading="二维码" />
    <main>
      <div #preview class="preview"></div>
      <div class="frame"><i></i></div>
      <p role="status">{{ noCamera() ? '无法打开相机，请检查相机权限' : '将二维码放入框内，即可自动扫描' }}</p>
      <footer>
        <button class="icon" aria-label="手电筒" [attr.aria-pressed]="light()" (click)="toggleLight()">
          <ion-icon [name]="light() ? 'flash' : 'flash-outline'" aria-hidden="true" />
        </button>
        <button class="icon" aria-label="切换摄像头" (click)="toggleCamera()">
          <ion-icon name="camera-reverse-outline" aria-hidden="true" />
        </button>
      </footer>
    </main>
  `,
  styleUrl: './scan.page.css',
})
export class ScanPage {
  readonly page = inject<Page<string>>(Page);
  private readonly permission = inject(PermissionService);
  private readonly scanner = inject(SCANNER);
  private readonly preview = viewChild.required<ElementRef<HTMLElement>>('preview');
  protected readonly light = signal(false);
  protected readonly frontCamera = signal(false);
  protected readonly noCamera = signal(false);
  private scanning = new AbortController();

  constructor() {
    // The camera is off while another page is in front, such as after a tap on a notification.
    effect(() => {
      if (this.page.shown()) untracked(() => void this.startCamera());
      else this.scanning.abort();
    });
    inject(DestroyRef).onDestroy(() => this.scanning.abort());
  }

  private async startCamera(): Promise<void> {
    this.scanning.abort();
    const { signal } = (this.scanning = new AbortController());
    this.noCamera.set(false);
    this.light.set(false); // a camera starts without light
    if (!(await this.permission.requestCamera('扫一扫功能需要开启相机权限'))) return this.page.close();
    const text = await (
      await this.scanner()
    ).scan({
      preview: this.preview().nativeElement,
      frontCamera: this.frontCamera(),
      signal,
      noCamera: () => this.noCamera.set(true),
    });
    if (!signal.aborted) await this.page.close(text ?? undefined);
  }

  protected async toggleLight(): Promise<void> {
    this.light.update((on) => !on);
    (await this.scanner()).light(this.light());
  }

  protected toggleCamera(): void {
    this.frontCamera.update((front) => !front);
    void this.startCamera();
  }
}
