/*
 * Wraps the requests for bullying reports, their steps, comments and likes. Reads return a reply
 * directly, whereas creating, correcting, dispatching and settling return a `Once`, which pairs
 * sending with a way to find out whether a lost request took effect. Dispatching and settling both
 * go through `addStep`, which sends the new state and the step together. The texts of both steps
 * pass `checkWords` before anything is built.
 */
import { Injectable, inject } from '@angular/core';
import { ProfileService } from '../../core/profile.service';
import { ApiService, listOf, withRefusalText, type PageResult, type Reply } from '../../core/requests/api.service';
import { HttpService } from '../../core/requests/http.service';
import { hasSameValues, findCreated, type Once } from '../../core/requests/once';
import { BULLYING_REPORTS, updateBullyingReport } from '../../core/requests/bullying-report';
import { pathSegment } from '../../core/texts/texts';
import { checkWords } from '../../core/texts/words';
import {
  OUTCOMES,
  essentialsOf,
  isReturned,
  type BullyingReport,
  type Outcome,
  type ProcessStep,
  type Staff,
} from './report';

const COMMENTS = '/v1/app/bullyComment';

/** The service ignores empty conditions. */
export interface BullyingFilter {
  description: string;
  /** As "2026-09-01". */
  startTime: string;
  /** As "2026-09-30". */
  endTime: string;
  regionId: string;
  reportSource: string;
}

export interface ListQuery extends Partial<BullyingFilter> {
  state?: string;
  /**
   * Limits the list to one member's reports. The list page sets it for reporters, and `create`
   * sets it to search for a report that it sent.
   */
  createBy?: string;
  defuseId?: string;
  /** For the user's to-dos from all schools. */
  isUpcoming?: true;
}

/** The fields that the report form sends. */
export type ReportInput = Required<
  Pick<
    BullyingReport,
    'regionId' | 'description' | 'images' | 'voidUrl' | 'voidTime' | 'reportSource' | 'mobile' | 'state'
  >
>;

export interface BullyingComment {
  id: string;
  parentId?: string;
  content: string;
  createBy: string;
  updateBy?: string;
  createTime: number;
  isLike?: boolean;
  likeCount?: number;
}

@Injectable({ providedIn: 'any' })
export class BullyingService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly profile = inject(ProfileService);

  list(query: ListQuery, page: number): Promise<Reply<PageResult<BullyingReport>>> {
    return withRefusalText(this.api.businessGet(`${BULLYING_REPORTS}/appPage`, { page, ...query }));
  }

  count(): Promise<Reply<{ dispatchCount?: number; resolveCount?: number } | null>> {
    return this.api.businessGet(`${BULLYING_REPORTS}/getCountByUpcoming`);
  }

  read(id: string): Promise<Reply<BullyingReport | null>> {
    return this.api.businessGet(`${BULLYING_REPORTS}/${pathSegment(id)}`);
  }

  /** Marks a report as viewed by a dispatcher. The reporter then sees the state "已查看". */
  markViewed(id: string): Promise<Reply<unknown>> {
    return this.api.businessGet(`${BULLYING_REPORTS}/updateCheck/${pathSegment(id)}`);
  }

  steps(id: string): Promise<Reply<{ proccessList?: ProcessStep[]; staffList?: Staff[] } | null>> {
    return this.api.businessGet(`/v1/app/bullyReportProccess/getByReportId/${pathSegment(id)}`);
  }

  /**
   * Nothing is sent before the caller runs `send`. `content` holds the input that `find` can
   * compare with the user's stored reports.
   */
  create(report: ReportInput): Once<unknown, ReportInput> {
    const createBy = this.profile.currentRet()?.domainUserId;
    // Two reports count as the same if the user created the stored one and these four fields
    // agree. Differences in `mobile` or `voidTime`, for example, are not noticed.
    const isSame = (one: BullyingReport, sent: ReportInput) =>
      this.profile.isMine(one.createBy) && hasSameValues(one, sent, ['description', 'images', 'voidUrl', 'regionId']);
    return {
      content: report,
      send: () => this.api.businessPost(BULLYING_REPORTS, report),
      // Searches only the first page of the user's own reports.
      find: (lost) => findCreated(this.list({ createBy }, 1), lost, isSame),
    };
  }

  /**
   * `state` is split off so that it is sent but not compared. The correction counts as stored once
   * the report is no longer returned and all other fields have the sent values. For a returned
   * report, the fields alone would not do: a resubmission without edits would look stored before
   * it was sent.
   */
  correct(seen: BullyingReport, { state, ...input }: ReportInput): Once<unknown> {
    return updateBullyingReport<BullyingReport>(
      this.api,
      '',
      { id: seen.id, state: seen.state },
      () => ({ ...input, state, proccess: undefined }),
      (now) => !isReturned(now) && hasSameValues(now, input, Object.keys(input)),
    );
  }

  async dispatch(
    seen: BullyingReport,
    assignment: Required<Pick<ProcessStep, 'defuseId' | 'helperId' | 'policeId' | 'defuseEndTime'>>,
    advice: string,
  ): Promise<Once<unknown>> {
    // The checked text is both sent and later searched for in `addStep`. If the check rejects, no
    // step is built.
    const description = await checkWords(advice);
    return this.addStep('/dispatch', seen, 'ASSIGNED', { processState: 'ASSIGN', description, ...assignment });
  }

  async settle(seen: BullyingReport, outcome: Outcome, explanation: string, images: string): Promise<Once<unknown>> {
    const description = await checkWords(explanation);
    // The outcome has two uses: it is the `processState` of the step, and `OUTCOMES` maps it to
    // the new state of the report.
    return this.addStep('/dealwith', seen, OUTCOMES[outcome], { processState: outcome, description, images });
  }

  toggleLike(id: string, liked: boolean): Promise<Reply<unknown>> {
    // Sends a difference, not a total: -1 takes back an existing like, 1 adds one. `liked` is
    // therefore the state before the tap.
    return this.api.businessPost(`${BULLYING_REPORTS}/updateLikeCount`, { id, likeCount: liked ? -1 : 1 });
  }

  comments(reportId: string): Promise<Reply<BullyingComment[]>> {
    return listOf(this.api.businessGet(`${COMMENTS}/page`, { reportId }));
  }

  comment(reportId: string, content: string, parentId?: string): Promise<Reply<unknown>> {
    // Without `parentId`, the text becomes a comment of its own instead of a reply.
    return this.api.businessPost(COMMENTS, { reportId, parentId, content });
  }

  toggleCommentLike(id: string, liked: boolean): Promise<Reply<unknown>> {
    return this.api.businessPost(`${COMMENTS}/updateLikeCount`, { id, likeCount: liked ? -1 : 1 });
  }

  exportUrl(filter: BullyingFilter): string {
    // Values are encoded because they may contain separators: the description "a&b" becomes
    // `description=a%26b`. Empty conditions are kept, as in `description=`.
    const query = Object.entries(filter).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
    // The query string is already part of the path when the token is appended.
    return this.http.getVelmarUrl() + this.http.appendDomainToken(`${BULLYING_REPORTS}/exportExcel?${query.join('&')}`);
  }

  /**
   * Sends a step together with the report state that it leads to. `state` also becomes the step's
   * `recordState`. The `defuseId` of the previous step is carried over unless `step` has its own:
   * `dispatch` supplies a new one, `settle` keeps the old one.
   */
  private addStep(path: string, report: BullyingReport, state: string, step: Partial<ProcessStep>): Once<unknown> {
    // Reduces the reply to the list of steps, which is what `findCreated` searches here. A failed
    // reply is passed on unchanged, so a failure isn't mistaken for an empty list.
    const readSteps = async (): Promise<Reply<ProcessStep[] | undefined>> => {
      const reply = await this.steps(report.id);
      return reply.ok ? { ok: true, data: reply.data?.proccessList } : reply;
    };
    // The `find` below must come after the spread, because it replaces the one from
    // `updateBullyingReport`.
    return {
      ...updateBullyingReport<BullyingReport>(this.api, path, essentialsOf(report), ({ id: reportId, proccess }) => ({
        state,
        proccess: { reportId, recordState: state, defuseId: proccess?.defuseId, ...step },
        // `markViewed` may have failed.
        ...(state === 'ASSIGNED' && { checkView: true }),
      })),
      // Colleagues may have added steps since, so all steps are searched.
      find: (lost) => findCreated(readSteps(), lost, (one) => hasSameValues(one, step, Object.keys(step))),
    };
  }
}
