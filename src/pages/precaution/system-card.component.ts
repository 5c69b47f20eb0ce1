/*
 * Shows one system as a card with its name and counts, and hands these counts to the parent when
 * tapped. The counts come with the system or, if it has none, from a request. What goes out is the
 * `Loaded` object itself, so a tap before the reply arrives still gives the parent something that
 * fills in later. The load state stands outside the button, so taps on it do not open the system.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded, type Loaded } from '../../components/page/loaded';
import { CountColumns } from './count-columns.component';
import type { Counts } from './things';
import type { Branch, System } from './things-branches';
import { ThingsService } from './things.service';

@Component({
  selector: 'app-system-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CountColumns, LoadStateComponent],
  template: `
    <button class="system" (click)="opened.emit(counts)">
      <span class="row opens">
        <strong>{{ system().name }}</strong>
        @if (belowStandard()) {
          <span class="tag red">未达标</span>
        }
      </span>
      <app-count-columns [columns]="branch().columns.card" [counts]="counts.data()" />
    </button>
    @if (counts.message()) {
      <app-load-state [of]="counts" />
    }
  `,
  styles: `
    .system {
      width: 100%;
      padding: 0 0 8px;
      border-radius: 0;
    }
    strong {
      min-width: 0;
      overflow-wrap: anywhere;
      font-size: var(--large);
    }
    app-load-state {
      padding-block: 0 var(--edge);
    }
  `,
  host: { class: 'card', '[style.display]': '"block"' },
})
export class SystemCard {
  readonly branch = input.required<Branch>();
  readonly system = input.required<System>();
  readonly belowStandard = input(false);
  /** Emits the counts of the system, which may still be loading. */
  readonly opened = output<Loaded<Counts | undefined>>();

  private readonly things = inject(ThingsService);
  /**
   * The fixed equipment systems have no counts, so `FIRE` leads to a request. Technical systems
   * get theirs from the reply that lists them, so their cards request nothing.
   */
  protected readonly counts = loaded(this.system, async ({ id, counts }) =>
    counts ? { ok: true, data: counts } : this.things.counts(this.branch(), id),
  );
}
