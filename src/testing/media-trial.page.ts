/*
 * Shows the media components together on one page, with data going two ways. The `urls` text comes
 * in from outside and feeds both media displays whole, while the file rows get a filtered list.
 * The picker and the recorder write their results back into signals through two-way bindings.
 * Submitting sends nothing to a server: it joins the picked photos and shows them in an alert.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { FileRowsComponent } from '../components/files/file-rows.component';
import { MediaDisplayComponent } from '../components/media/media-display.component';
import { MediaPickerComponent } from '../components/media/media-picker.component';
import { PageHeader } from '../components/page-header.component';
import { AudioRecordComponent, type VoiceNote } from '../components/voice/audio-record.component';
import { action } from '../core/action';
import { getMediaType } from '../core/media-kinds';
import { strUrlToList } from '../core/texts';
import { UtilService } from '../core/util.service';

/** A report's form and a record, as many features have them. */
@Component({
  selector: 'app-media-trial-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonContent,
    IonFooter,
    PageHeader,
    FileRowsComponent,
    MediaDisplayComponent,
    MediaPickerComponent,
    AudioRecordComponent,
  ],
  template: `
    <ion-header heading="上报" />
    <ion-content>
      <div class="card">
        <div class="block">
          <div class="name">相片或视频</div>
          <app-media-picker [(media)]="photos" />
        </div>
        <div class="block">
          <div class="name">语音描述</div>
          <app-audio-record [(note)]="voice" />
        </div>
      </div>
      <div class="card">
        <div class="row">
          <app-media-display single style="width: 72px" [urls]="urls()" />
          处理前
        </div>
        <div class="block"><app-media-display [urls]="urls()" /></div>
        <div class="block"><app-file-rows allowDelete [urls]="documents()" (open)="util.presentAlert($event)" /></div>
      </div>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="submit.busy()" (click)="submit.run()">提交</button>
    </ion-footer>
  `,
})
export class MediaTrialPage {
  readonly urls = input('');
  /**
   * Keeps the entries for which `getMediaType` finds no type. It is computed anew when `urls`
   * changes.
   */
  protected readonly documents = computed(() => strUrlToList(this.urls()).filter((url) => !getMediaType(url)));

  /**
   * The array is readonly, so a change has to set a new one.
   */
  protected readonly photos = signal<readonly string[]>([]);
  protected readonly voice = signal<VoiceNote | undefined>(undefined);
  protected readonly util = inject(UtilService);
  /**
   * The photos are read when the action runs, not when the page is created. For example, `['a',
   * 'b']` gives "a,b", and no photos give an empty text.
   */
  protected readonly submit = action(() => Promise.resolve({ ok: true as const, data: this.photos().join(',') }), {
    done: (images) => this.util.presentAlert(images),
  });
}
