/*
 * Shows the chosen terminals in a strip that can be unfolded, with buttons to remove one or to
 * open the page for choosing. The terminals come from `Loudspeakers`, so a change made on that
 * page appears here without any event between the two. The only state of its own is whether the
 * strip is open. While `speakers.allSchool()` is true, the terminals can't be removed one by one.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, close } from 'ionicons/icons';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { Loudspeakers } from './loudspeakers';

addIcons({ add, close });

@Component({
  selector: 'app-zone-strip',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <button class="row" [attr.aria-expanded]="open()" (click)="open.set(!open())">
      <span class="grow">+ {{ speakers.chosenTerminals().length ? '已添加【默认】区域' : '添加广播区域' }}</span>
      <span class="link">{{ open() ? '收起' : '展开' }}</span>
    </button>
    @if (open()) {
      <div class="terminals">
        <button class="add" aria-label="选择区域" (click)="nav.push('BroadcastRegionPage')">
          <ion-icon name="add" aria-hidden="true" />
        </button>
        @for (terminal of speakers.chosenTerminals(); track $index) {
          <button
            [disabled]="speakers.allSchool()"
            [attr.aria-label]="'移除' + terminal.name"
            (click)="speakers.removeTerminal(terminal.address)"
          >
            {{ terminal.name }}<ion-icon name="close" aria-hidden="true" />
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      border-bottom: 1px solid var(--line);
    }
    .row {
      min-height: var(--touch);
      padding-block: 0;
    }
    .link {
      color: var(--blue);
    }
    .terminals {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      max-height: 35vh;
      padding: 0 var(--edge) var(--gap);
      overflow-y: auto;
    }
    .terminals button {
      display: flex;
      align-items: center;
      gap: 4px;
      padding: 0 12px;
      background: var(--blue-soft);
      color: var(--blue);
    }
    .terminals button:disabled {
      background: var(--line);
      color: var(--text-soft);
    }
    ion-icon {
      flex: none;
    }
    .terminals .add {
      font-size: 24px;
    }
  `,
})
export class ZoneStrip {
  /** The list of terminals folds when this input becomes true. */
  readonly folded = input(false);
  protected readonly speakers = inject(Loudspeakers);
  protected readonly nav = inject(NavService);
  /**
   * Starts folded. The heading still tells whether any terminals are chosen.
   */
  protected readonly open = signal(false);

  constructor() {
    const page = inject(Page);
    // Folds the strip when the page is no longer shown or the input asks for it. Nothing here
    // opens it again, so it is still folded when the user comes back.
    effect(() => {
      // Sets `open` without reading it, so a tap doesn't run the effect again. The user can
      // therefore unfold the strip while `folded` is still true, and it stays open until one of
      // the two conditions changes.
      if (!page.shown() || this.folded()) this.open.set(false);
    });
  }
}
