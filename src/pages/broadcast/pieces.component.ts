/*
 * Lists a foldable group of pieces and decides what a tap on one does: stop it, refuse, or start
 * it. Starting passes through a chain of checks and questions, and each can end the attempt before
 * `speakers.play()` is called. The state of the loudspeakers comes from the injected
 * `Loudspeakers`, while playing on the phone is left to `Preview`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { headset, megaphone, stop } from 'ionicons/icons';
import { RowStretches } from '../../components/lists/row-stretches.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { broadcastTargets } from './broadcast-targets';
import type { Piece } from './broadcast.service';
import { Loudspeakers } from './loudspeakers';
import { PieceFacts } from './piece-facts.component';
import { Preview } from './preview';
import { stopAction } from './stop-action';
import { shortName } from './texts';

/**
 * Keyed by `Piece.kind`, so a new kind needs an entry here before `broadcast()` can handle it.
 */
const WORDS = {
  music: { start: '确认发送广播', stop: '确认停止广播', busy: '请先停止当前广播' },
  recording: { start: '确认发送录音广播', stop: '确认停止录音广播', busy: '请先停止当前录音广播' },
};

addIcons({ headset, megaphone, stop });

/** A group of music or recordings. Each piece can be played on the loudspeakers or on the phone. */
@Component({
  selector: 'app-broadcast-pieces',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, PieceFacts, RowStretches],
  templateUrl: './pieces.component.html',
  styleUrl: './pieces.component.css',
})
export class BroadcastPieces {
  readonly heading = input.required<string>();
  readonly pieces = input.required<readonly Piece[]>();

  private readonly page = inject(Page);
  private readonly util = inject(UtilService);
  protected readonly speakers = inject(Loudspeakers);
  protected readonly preview = inject(Preview);
  private readonly getTargets = broadcastTargets('登录广播服务失败');
  private readonly stop = stopAction();

  protected readonly open = signal(true);
  /**
   * Folding empties the displayed list and leaves the `pieces` input untouched.
   */
  protected readonly shownPieces = computed(() => (this.open() ? this.pieces() : []));
  protected readonly nameOf = shortName;
  private readonly start = action((piece: Piece) => this.speakers.play(piece), { cover: '广播发送中' });

  /** Starts a piece, or stops it if it is on air. */
  protected async broadcast(piece: Piece): Promise<void> {
    const { speakers, util } = this;
    const words = WORDS[piece.kind];
    const running = speakers.running();
    // Comes before the check on the kind, because a piece on air also matches its own kind and
    // could otherwise not be stopped from here.
    if (running && speakers.isOnAir(piece)) return this.stop(running, words.stop);
    // Names the kind in the message. A running broadcast of the other kind passes this line and is
    // left to the `busy()` check below.
    if (running?.piece.kind === piece.kind) return util.ionAlert(words.busy);
    if (!(await this.getTargets())) return;
    // Asked after the wait for the targets, because a broadcast may have started in the meantime.
    if (speakers.busy()) return util.ionAlert('请先停止当前广播');
    const sure = await util.ask({ header: words.start, subHeader: shortName(piece.name), cancel: '取消' });
    // A tapped notification may have opened another page during the question.
    if (sure && this.page.shown()) await this.start.run(piece);
  }
}
