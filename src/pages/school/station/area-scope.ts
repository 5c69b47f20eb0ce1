import { Injectable, computed, inject, signal } from '@angular/core';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { sameId } from '../../../core/texts/texts';
import type { AdminArea, PlainArea } from './school-filter';
import { StationService } from './station.service';

/** Province, city, district and street. */
const LEVELS = 4;

/**
 * The areas in which a station user may search for schools. The platform sends the path to each area, from the province
 * down. If the last area of a path isn't a street, the user may search all areas below it: `load` adds missing cities,
 * and `loadAreasBelow` missing districts and streets.
 */
@Injectable()
export class AreaScope {
  private readonly station = inject(StationService);
  private readonly page = inject(Page);
  private readonly util = inject(UtilService);
  private readonly known = signal<readonly AdminArea[]>([]);
  private readonly requestedIds = new Set<string>();
  private readonly complete = signal(false);
  private loading = false;

  readonly cities = computed(() => this.areasBelow('').flatMap(({ id }) => this.areasBelow(id)));
  readonly onlyCity = computed(() => (this.complete() && this.cities().length === 1 ? this.cities()[0] : undefined));

  /** Returns the areas directly below an area. For "", returns the provinces. */
  areasBelow(id: string): readonly AdminArea[] {
    return this.known().filter(({ parentId }) => sameId(parentId, id));
  }

  /** Loads the paths to the user's areas. If a path consists only of a province, also loads its cities. */
  async load(): Promise<void> {
    if (this.loading || this.complete()) return;
    this.loading = true;
    const reply = await this.station.areaPaths();
    if (reply.ok) {
      for (const { areaList = [] } of reply.data) {
        areaList.slice(0, LEVELS).reduce<AdminArea | undefined>((above, area) => this.add(area, above), undefined);
      }
      const provinces = await Promise.all(this.areasBelow('').map((province) => this.loadAreasBelow(province)));
      this.complete.set(provinces.every(Boolean));
    } else this.showFailure(reply.message);
    this.loading = false;
  }

  /**
   * Loads the areas directly below an area, unless the paths contain some of them: the user may then search only those.
   * Returns false if the request fails.
   */
  async loadAreasBelow(area: AdminArea): Promise<boolean> {
    if (this.requestedIds.has(`${area.id}`) || this.areasBelow(area.id).length) return true;
    this.requestedIds.add(`${area.id}`);
    const reply = await this.station.areasIn(area.id);
    if (reply.ok) reply.data.forEach((one) => this.add(one, area));
    else {
      this.requestedIds.delete(`${area.id}`);
      this.showFailure(reply.message);
    }
    return reply.ok;
  }

  private showFailure(failure: string): void {
    if (this.page.shown()) this.util.presentToast(failure);
  }

  private add({ id, name }: PlainArea, above?: AdminArea): AdminArea {
    const existing = this.known().find((area) => sameId(area.id, id));
    if (existing) return existing;
    const area = { id, name, fullName: above ? `${above.fullName},${name}` : name, parentId: above?.id ?? '' };
    this.known.update((areas) => [...areas, area]);
    return area;
  }
}
