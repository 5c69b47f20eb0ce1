/*
 * Loads the recordings and shows them as one group of pieces, with buttons to create and edit
 * them. Until data arrives, the load state takes the place of the group. The list is read again
 * after a visit to either of the two pages, since recordings may have been added, renamed or
 * deleted there.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, untracked } from '@angular/core';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { BroadcastService, pieceOf } from './broadcast.service';
import { BroadcastPieces } from './pieces.component';

@Component({
  selector: 'app-broadcast-recordings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BroadcastPieces, LoadStateComponent],
  template: `
    <div class="bar">
      <button class="second" (click)="create()">创建</button>
      <button class="second" (click)="edit()">编辑</button>
    </div>
    @if (pieces(); as list) {
      <app-broadcast-pieces heading="默认分组" [pieces]="list" />
    } @else {
      <app-load-state [of]="recordings" />
    }
  `,
  styles: `
    .bar {
      display: flex;
      gap: var(--gap);
      padding: var(--gap) var(--edge);
    }
  `,
})
export class BroadcastRecordings {
  /** Set during a broadcast or a voice message, so that a refused request doesn't close the page. */
  readonly busy = input(false);

  private readonly broadcast = inject(BroadcastService);
  private readonly nav = inject(NavService);

  protected readonly recordings = loaded(
    () => undefined,
    () => this.broadcast.recordings(),
  );
  /**
   * Undefined until the first data arrives. An empty array is truthy in the template, so a list
   * without recordings still shows its group.
   */
  protected readonly pieces = computed(() => this.recordings.data()?.map(pieceOf));

  constructor() {
    const { loading, refusalCode } = this.recordings;
    // Reports 0 instead of a refusal while loading or busy. `busy` is read untracked, so the end
    // of a broadcast doesn't bring back a refusal that was ignored during it; the next load is
    // judged afresh.
    closeWhenRefused({ refusalCode: computed(() => (loading() || untracked(this.busy) ? 0 : refusalCode())) });
    preloadPages(() => ['BroadcastRecordModelPage', 'BroadcastEditPage']);
  }

  protected async create(): Promise<void> {
    // The reload has to wait for this call, or it could read the list before the new recording is
    // saved.
    await this.nav.modal('BroadcastRecordModelPage', {}, { cssClass: 'bare' });
    await this.recordings.reload();
  }

  protected async edit(): Promise<void> {
    await this.nav.open('BroadcastEditPage');
    await this.recordings.reload();
  }
}
