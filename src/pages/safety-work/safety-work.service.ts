/*
 * Posts a safety work query and returns the counts by item id. The domain comes from the current
 * relation in the profile, so callers don't pass it.
 */
import { Injectable, inject } from '@angular/core';
import { ProfileService } from '../../core/profile.service';
import { ApiService, type Reply } from '../../core/requests/api.service';

export interface SafetyWorkItem {
  id: string;
  name: string;
}

/** The dates are texts like "2026-12-31". */
export interface SafetyWorkQuery {
  startDate: string;
  endDate: string;
  list: readonly SafetyWorkItem[];
}

/** The number of records by `SafetyWorkItem.id`. */
export type SafetyWorkCounts = Record<string, number | string>;

@Injectable({ providedIn: 'any' })
export class SafetyWorkService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  count({ startDate, endDate, list }: SafetyWorkQuery): Promise<Reply<SafetyWorkCounts | null>> {
    // The ids are joined with commas: `patrol` and `drill` become "patrol,drill". The list page
    // rejects an empty choice before it calls this method.
    const type = list.map(({ id }) => id).join();
    const domain = this.profile.currentRet()?.domain;
    return this.api.businessPost('/v1/app/appSafeWorkCount/getCount', { startDate, endDate, type, domain });
  }
}
