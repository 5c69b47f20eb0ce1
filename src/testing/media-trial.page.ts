import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { MediaDisplayComponent } from '../components/media/media-display.component';
import { AudioPlayComponent } from '../components/voice/audio-play.component';
import { PageHeader } from '../components/page-header.component';

/** A report's form and a record, as many features have them. */
@Component({
  selector: 'app-media-trial-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, MediaDisplayComponent, AudioPlayComponent],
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
          <div class="name">语音描述</div>
          <app-audio-play [url]="voice()" />
          <app-audio-play [url]="voice()" duration="0:30" />
        </div>
      </div>
    </ion-content>
  `,
})
export class MediaTrialPage {
  readonly urls = input('');
  readonly voice = input('');
}
