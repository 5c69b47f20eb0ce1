import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, plain, type PageResult, type Reply } from '../../core/api.service';
import { HttpService } from '../../core/http.service';
import { pathSegment } from '../../core/texts';
import { checkWords } from '../../core/words';
import { OUTCOMES, type BullyingReport, type Outcome, type ProcessStep, type Staff } from './report';

const REPORTS = '/v1/app/bullyReport';
const COMMENTS = '/v1/app/bullyComment';

/** Conditions of a search; an empty text is none. */
export interface BullyingFilter {
  description: string;
  /** Days as "yyyy-MM-dd". */
  startTime: string;
  endTime: string;
  regionId: string;
  reportSource: string;
}

export interface ListQuery extends Partial<BullyingFilter> {
  state?: string;
  createBy?: string;
  defuseId?: string;
  /** What waits for the user, in all schools. */
  isUpcoming?: true;
}

/** What a report says of itself when it is made or corrected. */
export type Reported = Required<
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

/** The report is no longer as the user saw it; no server answers with this number. */
export const MOVED_ON = -1;
const movedOn: Reply<never> = { ok: false, refused: true, status: MOVED_ON, message: '该上报已有新的进展，请查看' };

@Injectable({ providedIn: 'any' })
export class BullyingService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);

  list(query: ListQuery, page: number): Promise<Reply<PageResult<BullyingReport>>> {
    return plain(this.api.businessGet(`${REPORTS}/appPage`, { page, ...query }));
  }

  count(): Promise<Reply<{ dispatchCount?: number; resolveCount?: number } | null>> {
    return this.api.businessGet(`${REPORTS}/getCountByUpcoming`);
  }

  read(id: string): Promise<Reply<BullyingReport | null>> {
    return this.api.businessGet(`${REPORTS}/${pathSegment(id)}`);
  }

  /** Tells who made the report that somebody has looked at it. */
  markViewed(id: string): Promise<Reply<unknown>> {
    return this.api.businessGet(`${REPORTS}/updateCheck/${pathSegment(id)}`);
  }

  steps(id: string): Promise<Reply<{ proccessList?: ProcessStep[]; staffList?: Staff[] } | null>> {
    return this.api.businessGet(`/v1/app/bullyReportProccess/getByReportId/${pathSegment(id)}`);
  }

  create(report: Reported): Promise<Reply<unknown>> {
    return this.api.businessPost(REPORTS, report);
  }

  correct(seen: BullyingReport, reported: Reported): Promise<Reply<unknown>> {
    return this.change('', seen, () => ({ ...reported, proccess: undefined }));
  }

  revoke(seen: BullyingReport): Promise<Reply<unknown>> {
    return this.change('/reback', seen, ({ id: reportId, description }) =>
      stepTo({ reportId, recordState: 'CANCELED', description }),
    );
  }

  async dispatch(
    seen: BullyingReport,
    order: Required<Pick<ProcessStep, 'defuseId' | 'helperId' | 'policeId' | 'defuseEndTime'>>,
    advice: string,
  ): Promise<Reply<unknown>> {
    const description = await checkWords(advice);
    return this.change('/dispatch', seen, ({ id: reportId }) => ({
      ...stepTo({ reportId, processState: 'ASSIGN', recordState: 'ASSIGNED', description, ...order }),
      // Who dispatches has looked, even if the mark was lost on the way.
      checkView: true,
    }));
  }

  async settle(seen: BullyingReport, outcome: Outcome, account: string, images: string): Promise<Reply<unknown>> {
    const description = await checkWords(account);
    return this.change('/dealwith', seen, ({ id: reportId, proccess }) => {
      const defuseId = proccess?.defuseId;
      const step = { processState: outcome, recordState: OUTCOMES[outcome], description, defuseId, images };
      return stepTo({ reportId, ...step });
    });
  }

  like(id: string, liked: boolean): Promise<Reply<unknown>> {
    return this.api.businessPost(`${REPORTS}/updateLikeCount`, { id, likeCount: liked ? -1 : 1 });
  }

  comments(reportId: string): Promise<Reply<BullyingComment[]>> {
    return listOf(this.api.businessGet(`${COMMENTS}/page`, { reportId }));
  }

  comment(reportId: string, content: string, parentId?: string): Promise<Reply<unknown>> {
    return this.api.businessPost(COMMENTS, { reportId, parentId, content });
  }

  likeComment(id: string, liked: boolean): Promise<Reply<unknown>> {
    return this.api.businessPost(`${COMMENTS}/updateLikeCount`, { id, likeCount: liked ? -1 : 1 });
  }

  /** Where the platform writes the reports that meet the filter into a sheet. */
  exportUrl(filter: BullyingFilter): string {
    const query = Object.entries(filter).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
    return this.http.getVelmarUrl() + this.http.appendDomainToken(`${REPORTS}/exportExcel?${query.join('&')}`);
  }

  /**
   * Reads the report anew and changes that, unless it has moved on since the user saw it. The platform keeps what it is
   * sent, so every field goes back as it came, known or not.
   */
  private async change(
    path: string,
    seen: BullyingReport,
    changes: (now: BullyingReport) => Partial<BullyingReport>,
  ): Promise<Reply<unknown>> {
    const now = await plain(this.read(seen.id));
    if (!now.ok) return now;
    if (now.data?.state !== seen.state) return movedOn;
    return plain(this.api.businessPost(REPORTS + path, { ...now.data, ...changes(now.data) }, '', 'put'));
  }
}

function stepTo(proccess: ProcessStep): Partial<BullyingReport> {
  return { state: proccess.recordState, proccess };
}
