import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ApiService } from '../../core/api.service';
import type { Place } from '../../core/equipment.service';
import { pathSegment } from '../../core/texts';
import { loaded } from '../loaded';

interface AreaCategory {
  category?: { name?: string };
}

/** What has to be checked in some areas, to be read beside a form. */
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

  private readonly categories = loaded(
    () => this.places(),
    async (places) => {
      const replies = await Promise.all(
        places.map(({ id }) =>
          this.api.module<AreaCategory[] | null>('danger_url', `/v1/area/${pathSegment(id)}/categories`),
        ),
      );
      return { ok: true, data: replies.flatMap((reply) => (reply.ok && reply.data) || []) };
    },
  );
  /** Each once: the rooms of a building have much in common. */
  protected readonly names = computed(() =>
    [...new Set((this.categories.data() ?? []).map(({ category }) => category?.name ?? ''))].join(' '),
  );
}
