/*
 * Draws a system as a button with its counts and, after a failed load, a second button that tries
 * again. `counts` feeds both: its data fills the columns, its message fills the failure row, and
 * the whole object is emitted on a tap. The failure row is hidden while loading, so it disappears
 * during a new attempt. Because the two buttons are siblings, a tap on the second one reloads
 * without emitting `opened`.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { loaded, type Loaded } from '../../components/loaded';
import { CountColumns } from './status-counts.component';
import type { Counts } from './things';
import type { Branch, System } from './things-branches';
import { ThingsService } from './things.service';

/** How many things a system has, and in which condition. */
@Component({
  selector: 'app-system-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CountColumns],
  template: `
    <button class="system" (click)="opened.emit(counts)">
      <span class="row opens">
        <strong>{{ system().name }}</strong>
        @if (below()) {
          <span class="tag red">未达标</span>
        }
      </span>
      <app-count-columns [columns]="branch().columns.card" [counts]="counts.data()" />
    </button>
    @if (counts.message() && !counts.loading()) {
      <button class="row failed" (click)="counts.reload()">
        <span class="grow">{{ counts.message() }}</span>
        重新加载
      </button>
    }
  `,
  styles: `
    .system {
      width: 100%;
      padding: 0 0 8px;
      border-radius: 0;
    }
    strong {
      font-size: var(--large);
    }
    .failed {
      border-top: 1px solid var(--line);
      color: var(--blue);
    }
    .failed span {
      color: var(--red);
    }
  `,
  host: { class: 'card', '[style.display]': '"block"' },
})
export class SystemCard {
  /**
   * Determines the columns: `columns.card` has four entries for equipment, but only the total and
   * the faulty items for technical systems.
   */
  readonly branch = input.required<Branch>();
  readonly system = input.required<System>();
  /** The school has less than it must. */
  readonly below = input(false);
  /** With its counts, which may still be on their way. */
  readonly opened = output<Loaded<Counts | undefined>>();

  private readonly things = inject(ThingsService);
  /**
   * Tests whether the object exists, not whether its numbers are above 0. Counts that are all 0
   * are therefore shown as they are, without a request.
   */
  protected readonly counts = loaded(this.system, async ({ id, counts }) =>
    counts ? { ok: true, data: counts } : this.things.counts(this.branch(), id),
  );
}
