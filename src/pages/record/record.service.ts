/*
 * Sends the requests for records of all kinds, with the address taken from the kind. Searches and
 * reads return replies directly, whereas `create` and `submit` return a `Once`: an object whose
 * `send` does the work and whose `find` looks for its effect on the server. Both build on the
 * other methods here, as `find` has to search or read again. All requests pass through `post`.
 */
import { Injectable, inject } from '@angular/core';
import type { RecordData } from '../../components/fields/field';
import { ProfileService } from '../../core/profile.service';
import {
  ApiService,
  listOf,
  pageOf,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../core/requests/api.service';
import { RECORD_CHANGED, findChanged, hasSameValues, findCreated, type Once } from '../../core/requests/once';
import { pathSegment, sameId, strUrlToList } from '../../core/texts/texts';
import { hasNewStep, wasHandled, type RecordKind, type RecordScope, type Stage } from './record-kind';

/** The fields that records of all kinds have. Each kind adds others. */
export interface SchoolRecord extends RecordData {
  id: string;
  state: string;
  description: string;
  domain: string;
  createTime: number | string;
  /**
   * A member id, which belongs to the user in one school. It can be missing, and the pages then
   * show the reporter as a guest unless there is a name.
   */
  createBy?: string;
  creator?: { name?: string };
  /**
   * One string that can hold several URLs. `strUrlToList` splits it where a list is needed.
   */
  images?: string;
  audio?: string | null;
  areaId?: string;
  area?: { name?: string };
  school?: { name?: string };
}

const tenPerPage = { size: 10, sort: 'updateTime DESC' };

@Injectable({ providedIn: 'any' })
export class RecordService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  /** With `quick`, `body` contains all stages. */
  create(kind: RecordKind, body: RecordData, quick: boolean): Once<unknown, RecordData> {
    // Maps the time field of each stage to undefined. Spread over the body, this makes `content`
    // equal for two reports that differ only in these times.
    const withoutTimes = Object.fromEntries(kind.stages.map(({ time = '' }) => [time, undefined]));
    const ownFilter: SearchFilter = { name: 'createBy', op: '=', value: this.profile.currentRet()?.domainUserId };
    // Decides whether a stored record is the report that was sent. If areas [5, 7] were sent, a
    // record with area 7 can match but one with area 9 can't.
    const isSame = ({ areaId, ...record }: SchoolRecord, sent: RecordData) =>
      this.profile.isMine(record.createBy) &&
      hasSameValues(record, sent, ['description', 'images', 'audio', 'equipmentId']) &&
      // The service stores only one area. Reports about devices can have none.
      (!areaId || !sent['areaIds'].length || sent['areaIds'].some((id: string) => sameId(id, areaId)));
    return {
      content: { ...body, ...withoutTimes },
      send: () => this.post(kind, quick ? '/quick/create' : '/create', body),
      // Looks only at the first page, which is the ten most recently updated records of the user
      // in the kind's first scope.
      find: (lost) => findCreated(this.search(kind, kind.scopes[0], [ownFilter], 0), lost, isSame),
    };
  }

  /** Returns no data if the record doesn't exist. */
  read(kind: RecordKind, id: string): Promise<Reply<SchoolRecord | undefined>> {
    return this.post(kind, `/${pathSegment(id)}/read`);
  }

  /**
   * Submits the first of these stages or, with `quick`, all of them. Sends nothing if another user has taken a step since
   * the record was `seen`.
   */
  submit(
    kind: RecordKind,
    seen: SchoolRecord,
    stages: readonly Stage[],
    entered: RecordData,
    quick: boolean,
  ): Once<unknown> {
    const images = seen.images ? { imgList: strUrlToList(seen.images) } : {};
    // The quick step sends the whole seen record, with the entered values last so that they win.
    // Otherwise only the entered values go to the address named after the first stage, so `stages`
    // must not be empty then.
    const [step, body] = quick ? ['deal', { ...seen, ...images, ...entered }] : [stages[0]?.name, entered];
    return {
      send: async () => {
        // Reads the record again right before sending. A failed read is returned as it is, and a
        // missing record counts as changed.
        const now = await this.read(kind, seen.id);
        if (!now.ok) return now;
        if (!now.data || hasNewStep(kind, now.data, seen)) return RECORD_CHANGED;
        return this.post(kind, `/${pathSegment(seen.id)}/${step}`, body);
      },
      find: () => findChanged(this.read(kind, seen.id), (now) => wasHandled(now, seen, stages, entered)),
    };
  }

  /** The steps of a dispute are unsorted. */
  history(kind: RecordKind, id: string): Promise<Reply<RecordData[]>> {
    return listOf(this.post(kind, kind.historyPath.replace(':id', pathSegment(id))));
  }

  /** Returns a page of the user's to-dos in all schools. */
  todo(kind: RecordKind, states: readonly string[], page: number): Promise<Reply<PagedRows<SchoolRecord>>> {
    return this.post(kind, '/search/todo', { page, ...tenPerPage, ...stateConditions(states) });
  }

  async countTodo(kind: RecordKind, states: readonly string[]): Promise<number | undefined> {
    // Only the total matters, so one row is enough. Failure gives undefined rather than 0, which
    // lets the caller keep its earlier count.
    const reply = await pageOf<unknown>(this.post(kind, '/search/todo', { size: 1, ...stateConditions(states) }));
    return reply.ok ? reply.data.total : undefined;
  }

  search(
    kind: RecordKind,
    { path }: RecordScope,
    filters: SearchFilter[],
    page: number,
  ): Promise<Reply<PagedRows<SchoolRecord>>> {
    return this.post(kind, path, { page, ...tenPerPage, filters });
  }

  /**
   * For repairs, '/create' becomes '/v1/repair/create'. Reads send an empty body.
   */
  private post<T>({ service, path }: RecordKind, url: string, body: RecordData = {}): Promise<Reply<T>> {
    return this.api.module(service, path + url, body);
  }
}

function stateConditions(states: readonly string[]) {
  // The states go out in two forms: CREATED and RESOLVED become the text 'CREATED,RESOLVED' and
  // also an `in` filter with both.
  return { state: states.join(','), filters: [{ name: 'state', op: 'in', value: states }] };
}
