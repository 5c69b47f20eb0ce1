/*
 * Loads one patrol into a form of text, attachments and a voice note, and sends what has changed,
 * either as a draft or together with the sign-off. `sign` fills the form, while `stored` is the
 * state that changes are measured against. The button runs `send` with `true`; the question on
 * leaving runs it with `false`. Once `sign` shows a finished patrol, the details replace this
 * page.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  untracked,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { MediaPickerComponent } from '../../components/media/media-picker.component';
import { Upload, uploadedValues, waitForUploads, type Uploads } from '../../components/media/uploads';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { AudioRecordComponent, type VoiceNote } from '../../components/voice/audio-record.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { refusedBecause } from '../../core/requests/api.service';
import type { Once } from '../../core/requests/once';
import { RecordChanges } from '../../core/requests/record-changes';
import { formatTime } from '../../core/texts/days';
import { changeOf, isStored } from './patrol-log';
import { POLICE_SIGNIN, PoliceService, mediaOf, textOf, voiceOf, type PoliceSign } from './police.service';
import { SignPlace } from './sign-place.component';

/**
 * A single shared object, because `failed` recognizes this reply by identity.
 */
const TOO_LATE = refusedBecause('此次巡查已签离，之后的修改未能保存');

/** The log of a patrol. The officer can change it until signing off. */
@Component({
  selector: 'app-patrol-log-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AudioRecordComponent,
    IonContent,
    IonFooter,
    LoadStateComponent,
    MediaPickerComponent,
    PageHeader,
    SignPlace,
  ],
  template: `
    <ion-header heading="巡查记录" />
    <ion-content>
      @if (stored(); as sign) {
        <section class="card padded">
          <h2 class="soft">签到信息：</h2>
          <app-sign-place [sign]="sign">{{ formatTime(sign.createTime, 'yyyy年MM月dd日 HH:mm') }}</app-sign-place>
        </section>
        <section class="card padded">
          <h2 class="soft">巡查情况：</h2>
          <textarea
            rows="5"
            aria-label="巡查情况"
            placeholder="请填写巡查情况"
            [value]="text()"
            (input)="text.set($any($event.target).value)"
          ></textarea>
          <app-media-picker assumeMedia question="确认删除附件？" [max]="8" [uploads]="media" />
          <h2 class="soft">语音描述：</h2>
          <app-audio-record unlimited label="按住 说话" [uploads]="voice" />
        </section>
      } @else {
        <app-load-state [of]="sign" />
      }
    </ion-content>
    @if (stored(); as sign) {
      <ion-footer class="actions">
        <button class="main" [disabled]="send.busy() || sign.signoutStatus" (click)="send.run(true)">
          完成巡查并签离
        </button>
      </ion-footer>
    }
  `,
  styles: `
    section {
      display: grid;
      gap: var(--gap);
    }
    h2 {
      font-size: var(--normal);
      font-weight: normal;
    }
  `,
})
export class PatrolLogPage {
  readonly id = input.required<string>();
  readonly page = inject<Page<void>>(Page);

  private readonly nav = inject(NavService);
  private readonly police = inject(PoliceService);
  private readonly recordChanges = inject(RecordChanges);
  private readonly util = inject(UtilService);
  protected readonly formatTime = formatTime;

  protected readonly sign = loaded(
    () => this.id(),
    (id) => this.police.read(id),
  );
  /** The record as last read. The form doesn't depend on it, so an update keeps the user's input. */
  protected readonly stored = linkedSignal(() => this.sign.data());

  /**
   * The officer can overwrite this and the two lists below, but new data in `sign` makes all three
   * start over from the record.
   */
  protected readonly text = linkedSignal(() => textOf(this.loadedSign()));
  /**
   * Stored files enter the list as finished uploads. `log` thus gets the addresses of old and new
   * files alike, and `changeOf` can match them with the stored ones.
   */
  protected readonly media: Uploads<string> = linkedSignal(() =>
    mediaOf(this.loadedSign()).map((uploaded) => new Upload({ uploaded })),
  );
  /**
   * Holds at most one stored voice note, the last of the record, even if the record has several.
   */
  protected readonly voice: Uploads<VoiceNote> = linkedSignal(() => {
    const voice = voiceOf(this.loadedSign());
    return voice ? [new Upload({ uploaded: { url: voice.fileUrl, duration: voice.fileLength ?? '' } })] : [];
  });
  /**
   * Only the first voice note is passed on, since a log has room for one.
   */
  private readonly log = computed(() => ({
    text: this.text(),
    media: uploadedValues(this.media()),
    voice: uploadedValues(this.voice())[0],
  }));
  /** Whether there is a log that can still be changed. */
  private readonly hasLog = computed(() => {
    // Before the record is loaded, the empty one used here yields no text and no files, so there
    // is nothing to ask about.
    const { files = [], signoutStatus, ...sign } = this.stored() ?? { id: '' };
    if (signoutStatus) return false;
    // Stored content counts as well as entered content. If the officer clears a saved log, leaving
    // still brings up the question, although the form is empty.
    return !!(this.text() || textOf(sign) || this.media().length || this.voice().length || files.length);
  });

  protected readonly send = action((signoutStatus: boolean) => this.save(signoutStatus), {
    // Only the sign-off needs a text, and spaces alone don't count. A draft may go without one,
    // for example with just a picture.
    validate: (signoutStatus) => (signoutStatus && !this.text().trim() ? '请填写巡查情况' : undefined),
    warn: (problem) => this.util.ionAlert(problem),
    cover: '提交中',
    changes: POLICE_SIGNIN,
    // A draft is saved on the way out, so the page closes at once. After a sign-off it stays for
    // 2000 ms, so that the message can be read.
    done: (_, signoutStatus) => {
      if (!signoutStatus) return this.page.close();
      this.util.presentToast('保存成功');
      return this.page.closeSoon(undefined, 2000);
    },
    failed: (reply) => {
      // This alert says why the changes are lost. Other failures get a passing message, and the
      // page stays open with the input.
      if (reply === TOO_LATE) this.util.ionAlert(TOO_LATE.message);
      else this.util.presentToast(reply.refused ? '保存失败' : reply.message);
    },
  });

  constructor() {
    closeWhenRefused(this.sign);
    waitForUploads(() => [...this.media(), ...this.voice()]);
    // Passing `undefined` withdraws the question, so a patrol without a log, or one already signed
    // off, can be left directly.
    effect(() => this.page.askBeforeLeaving(this.hasLog() ? () => this.mayLeave() : undefined));
    effect(() => {
      // Reads `sign` and not `stored`: when `find` discovers a sign-off it updates only `stored`,
      // and the outcome is then left to `done` or `failed`. Waiting for `shown` keeps the
      // replacement from happening underneath another page.
      if (!this.sign.data()?.signoutStatus || !this.page.shown()) return;
      // Signed off on another phone: the log is final and the lists are outdated.
      untracked(() => {
        this.recordChanges.publish(POLICE_SIGNIN);
        void this.nav.replace('PoliceSigninDetailPage', { id: this.id() });
      });
    });
  }

  /**
   * Gives an empty record until the data arrives, so that the form's signals can be computed at
   * any time.
   */
  private loadedSign(): PoliceSign {
    return this.sign.data() ?? { id: '' };
  }

  /**
   * Only a clear "no" lets the page go at once and drops the edits. After "yes" the answer is
   * still `false`: the draft is being sent, and `done` closes the page when that succeeds. If it
   * fails, the officer is still on the form. Dismissing the question changes nothing.
   */
  private async mayLeave(): Promise<boolean> {
    const keep = await this.util.askYesOrNo('', { header: '将此次编辑保留？', yes: '保留', no: '不保留' });
    if (keep) void this.send.run(false);
    return keep === false;
  }

  /**
   * After a lost reply, `find` updates `stored`, so that `send` sends only what is missing. After the sign-off, nothing
   * can be sent.
   */
  private save(signoutStatus: boolean): Once<unknown> {
    // Taken once per run, so that `find` compares the record with what `send` has sent, even if
    // the form changes in between.
    const log = this.log();
    return {
      // The difference is computed at each call, against `stored` as it is then. The record is
      // there by now: the button appears only with it, and `hasLog` is false without it.
      send: () => this.police.save(this.id(), changeOf(this.stored()!, log, signoutStatus)),
      find: async () => {
        const now = await this.police.read(this.id());
        if (!now.ok) return now;
        this.stored.set(now.data);
        if (!now.data.signoutStatus) return undefined;
        // A finished patrol counts as success only if it contains this very log. Otherwise it was
        // signed off with other content, and the officer must learn that the changes are lost.
        return isStored(now.data, log) ? now : TOO_LATE;
      },
    };
  }
}
