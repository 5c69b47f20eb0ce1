import { Injectable, inject } from '@angular/core';
import { toRelation, type Relation } from '../../../core/profile.service';
import { ApiService, listOf, pageOf, type Reply, type Rows } from '../../../core/requests/api.service';
import { pathSegment } from '../../../core/texts/texts';
import { locations, type PlainArea, type SchoolFilter } from './school-filter';

/** A school in which a station user can act. The platform sends it in the form of a relation. */
export type StationSchool = Relation;

/** How many schools a user can follow. `followed` loads them all with one request. */
export const MAX_FOLLOWED = 200;

type SchoolPage = ReturnType<typeof pageOf<StationSchool>>;

async function schoolsOf(request: Promise<Reply<Rows<StationSchool>>>): SchoolPage {
  const reply = await pageOf(request);
  return reply.ok ? { ok: true, data: { ...reply.data, rows: reply.data.rows.map(toRelation) } } : reply;
}

@Injectable({ providedIn: 'any' })
export class StationService {
  private readonly api = inject(ApiService);

  search(name: string, filter: SchoolFilter, page: number): SchoolPage {
    const query = {
      page,
      size: 10,
      sort: 'createTime DESC',
      filters: [{ name: 'name', op: '*', value: name }],
      locations: locations(filter),
      natureOfRunning: filter.nature === '0' ? '' : filter.nature,
      stages: filter.stages,
    };
    return schoolsOf(this.api.platform('/v1/relation/findSchool/station', query));
  }

  followed(): SchoolPage {
    return schoolsOf(this.api.platform('/v1/user/attentionSchool/attentionList', { page: 0, size: MAX_FOLLOWED }));
  }

  follow({ domain }: StationSchool, on: boolean): Promise<Reply<unknown>> {
    const path = `/v1/user/attentionSchool/${on ? 'attention' : 'cancel'}/`;
    return this.api.platform(path + pathSegment(domain));
  }

  /** Returns the path from the province to each area in which the user may search. */
  areaPaths(): Promise<Reply<{ areaList?: PlainArea[] }[]>> {
    return listOf(this.api.platform('/v1/area/app/getRelationArea'));
  }

  areasIn(id: string): Promise<Reply<PlainArea[]>> {
    return listOf(this.api.platform(`/v1/area/app/findByPid/${pathSegment(id)}`));
  }
}
