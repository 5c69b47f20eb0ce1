import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { MediaDisplayComponent } from '../components/media/media-display.component';
import { MediaPickerComponent } from '../components/media/media-picker.component';
import { AudioRecordComponent, type VoiceNote } from '../components/voice/audio-record.component';
import { AudioPlayComponent } from '../components/voice/audio-play.component';
import { action } from '../core/action';
import { UtilService } from '../core/util.service';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PageHeader } from '../components/page-header.component';

/** A report's form and a record, as many features have them. */
@Component({
  selector: 'app-media-trial-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonContent,
    IonFooter,
    PageHeader,
    MediaDisplayComponent,
    MediaPickerComponent,
    AudioRecordComponent,
    AudioPlayComponent,
  ],
  template: `
    <ion-header heading="附件" />
    <ion-content>
      <div class="card">
        <div class="row">
          <app-media-display single [urls]="urls()" style="width: 72px" />
          <div class="value">一行</div>
        </div>
        <div class="block">
          <div class="name">相片或视频</div>
          <app-media-display [urls]="urls()" />
        </div>
        <div class="block">
          <div class="name">添加</div>
          <app-media-picker [(media)]="photos" [max]="9" />
        </div>
        <div class="block">
          <div class="name">语音描述</div>
          <app-audio-play [url]="voice()" />
          <app-audio-play [url]="voice()" duration="0:30" />
          <app-audio-record [(note)]="spoken" />
        </div>
      </div>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="submit.busy()" (click)="submit.run()">提交</button>
    </ion-footer>
  `,
})
export class MediaTrialPage {
  readonly urls = input('');
  readonly voice = input('');

  protected readonly photos = signal<readonly string[]>([]);
  protected readonly spoken = signal<VoiceNote | undefined>(undefined);
  private readonly util = inject(UtilService);
  protected readonly submit = action(() => Promise.resolve({ ok: true as const, data: this.photos().join(',') }), {
    done: (images) => this.util.presentAlert(images),
  });
}
