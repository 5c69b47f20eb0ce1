/*
 * Shows one patrol without any way to change it: place, times, text, pictures and clips, and the
 * last voice note. The `id` input decides which record is read, and the template takes everything
 * from that one reply through the helpers of the service's file. Until there is data, the load
 * state takes the place of the content.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { AudioPlayComponent } from '../../components/voice/audio-play.component';
import { formatTime } from '../../core/texts/days';
import { PoliceService, mediaOf, textOf, voiceOf } from './police.service';
import { SignPlace } from './sign-place.component';

/**
 * `mediaOf` returns a list even if there are no files, and an empty list is truthy. The template
 * therefore checks the length separately, or it would show an empty media display. A missing text
 * or voice note is stated in words.
 */
@Component({
  selector: 'app-sign-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AudioPlayComponent, IonContent, LoadStateComponent, MediaDisplayComponent, PageHeader, SignPlace],
  template: `
    <ion-header heading="巡查详情" />
    <ion-content>
      @if (sign.data(); as data) {
        <app-sign-place class="card padded" [sign]="data">{{ timeOf(data.signDate) }}</app-sign-place>
        <section class="card">
          <div class="block">
            <div class="name">巡查情况：</div>
            <p class="text">{{ textOf(data) || '未填写' }}</p>
            @if (mediaOf(data); as media) {
              @if (media.length) {
                <app-media-display assumeMedia [urls]="media" />
              }
            }
          </div>
          <div class="block">
            <div class="name">语音描述：</div>
            @if (voiceOf(data); as voice) {
              <app-audio-play [url]="voice.fileUrl" [duration]="voice.fileLength" />
            } @else {
              暂无语音描述
            }
          </div>
        </section>
        <p class="left soft">离岗：{{ timeOf(data.signoutDate) }}</p>
      } @else {
        <app-load-state [of]="sign" />
      }
    </ion-content>
  `,
  styles: `
    .text {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    app-media-display {
      display: block;
      margin-top: var(--gap);
    }
    .left {
      padding: 0 var(--edge) var(--edge);
      text-align: end;
    }
  `,
})
export class SignDetailPage {
  readonly id = input.required<string>();
  private readonly police = inject(PoliceService);

  /**
   * The input signal itself is the key, so the record is read for the id that the page was opened
   * with.
   */
  protected readonly sign = loaded(this.id, (id) => this.police.read(id));
  /**
   * Templates reach only members of the class, so the imported functions are repeated as fields.
   */
  protected readonly mediaOf = mediaOf;
  protected readonly textOf = textOf;
  protected readonly voiceOf = voiceOf;

  constructor() {
    closeWhenRefused(this.sign);
  }

  /**
   * Turns "2026-12-31 07:21:40" into "2026年12月31日 07:21". Accepts `undefined`, because both dates
   * are optional in the record.
   */
  protected timeOf(date: string | undefined): string {
    return formatTime(date, 'yyyy年MM月dd日 HH:mm');
  }
}
