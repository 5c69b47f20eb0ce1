import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal } from '@angular/core';
import { ApiService, listOf } from '../../core/requests/api.service';
import { fewAtATime } from '../../core/requests/few-at-a-time';
import { Turns } from '../../core/requests/turns';
import type { Place } from '../../core/school/equipment.service';
import { pathSegment } from '../../core/texts/texts';

interface AreaCategory {
  category?: { name?: string };
}

/** A read-only form row that names the things to check in the given areas. */
@Component({
  selector: 'app-area-checks',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (names(); as names) {
      <div class="row">
        <span class="name">{{ label() }}:</span>
        <span class="value">{{ names }}</span>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class AreaChecks {
  readonly label = input.required<string>();
  readonly places = input.required<readonly Place[]>();
  private readonly api = inject(ApiService);

  private readonly turns = new Turns();
  private readonly categories = signal<Readonly<Record<string, readonly AreaCategory[]>>>({});
  /** The names without duplicates, because the rooms of a building share many categories. */
  protected readonly names = computed(() => {
    const categories = this.places().flatMap(({ id }) => this.categories()[id] ?? []);
    return [...new Set(categories.map(({ category }) => category?.name ?? ''))].join(' ');
  });

  constructor() {
    let previous: Promise<unknown> = Promise.resolve();
    effect(() => {
      const places = this.places();
      const wanted = this.turns.next();
      // Waits for requests that are still running, because too many at once would delay the sending of the report.
      previous = previous.then(() => fewAtATime(places, (place) => this.loadCategories(place), { wanted }));
    });
  }

  private async loadCategories({ id }: Place): Promise<void> {
    if (this.categories()[id]) return;
    const reply = await listOf<AreaCategory>(this.api.module('danger_url', `/v1/area/${pathSegment(id)}/categories`));
    if (reply.ok) this.categories.update((held) => ({ ...held, [id]: reply.data }));
  }
}
