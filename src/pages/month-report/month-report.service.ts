import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, refusedBecause, type PageResult, type Reply } from '../../core/requests/api.service';
import { hasSameValues, type Once } from '../../core/requests/once';
import { formatTime } from '../../core/texts/days';
import { pathSegment } from '../../core/texts/texts';

/** Identifies monthly reports in the option `changes` of `action`, and in `whenChanged`. */
export const MONTH_REPORT = Symbol('month report');

const REPORTS = '/v1/webapi/monthlyreport';
const TAKEN = refusedBecause('月报已存在');
export const TOO_LATE = refusedBecause('月报已提交，之后的修改未能保存');

/** In the form, the numbers are text. */
export interface AccidentTypeCount {
  symAtypeId: string;
  symAtypeName: string;
  deathNum: number | string;
  injuriesNum: number | string;
  /** Whether the user has chosen to fill in this type. */
  state: boolean;
}

export interface AccidentRecord {
  /** Such as "2026-12-31 09:30:00". */
  accidentDate: string;
  /** A summary of the accident. */
  accidentMark: string;
  /** The persons who died or were injured. */
  accidentDescribe: string;
}

export interface MonthReport {
  orgId: string;
  orgName: string;
  reportTitle: string;
  /** The person responsible for safety. */
  securityName: string;
  author: string;
  mobile: string;
  securityActivityNum: string | number;
  securityPartakeNum: string | number;
  /** A text about petitions and public order. */
  comprehensive: string;
  /** A text about safety at work. */
  production: string;
  reportStatus: number;
  enabled: boolean;
  /** In the reported month, such as "2026-12-01 09:30:00". */
  reportDate: string;
  accidentList: readonly AccidentTypeCount[];
  recordList: readonly AccidentRecord[];
}

/** A report from the service. Fields can be missing. */
export interface FiledReport extends Partial<MonthReport> {
  id: string;
  /** In seconds. */
  createTime?: number;
}

/** Data that the form requests for the chosen month. */
export interface MonthCheck {
  /** Whether the month already has a report. */
  flag?: boolean;
  /** The number of safety trainings. */
  trainCount?: number;
  /** The number of participants. */
  trainNUm?: number;
}

@Injectable({ providedIn: 'any' })
export class MonthReportService {
  private readonly api = inject(ApiService);

  page(page: number): Promise<Reply<PageResult<FiledReport> | null>> {
    return this.api.businessGet(`${REPORTS}/pageApp`, { page });
  }

  report(id: string): Promise<Reply<FiledReport | null>> {
    return this.api.businessGet(`${REPORTS}/app/${pathSegment(id)}`);
  }

  /** Returns data about a month such as "2026-12", or {} if there is none. */
  async check(month: string): Promise<Reply<MonthCheck>> {
    const reply = await this.api.businessGet<MonthCheck | null>(`${REPORTS}/isExsit`, { reportDate: month });
    return reply.ok ? { ok: true, data: reply.data ?? {} } : reply;
  }

  accidentTypes(): Promise<Reply<{ id: string; accidentName?: string }[]>> {
    return listOf(this.api.businessGet('/v1/webapi/monthlyreportaccidenttype/findAllApp'));
  }

  /**
   * A month can have only one report. After a lost reply, `find` checks which report the service has stored: `report`
   * itself, an earlier version of it (`TOO_LATE`) or a colleague's report (`TAKEN`).
   */
  save(report: MonthReport): Once<unknown, MonthReport> {
    return {
      content: report,
      isUnique: true,
      send: () => this.api.businessPost(`${REPORTS}/app`, report),
      find: async ({ contents }) => {
        const month = monthOf(report);
        const check = await this.check(month);
        if (check.ok && check.data.flag === false) return undefined;
        const found = await this.ofMonth(month);
        if (!found.ok) return found;
        if (!found.data) return undefined;
        const matches = (sent: MonthReport) => isAsSent(found.data!, sent);
        if (matches(report)) return found;
        return contents.some(matches) ? TOO_LATE : TAKEN;
      },
    };
  }

  private async ofMonth(month: string, page = 1): Promise<Reply<FiledReport | null | undefined>> {
    const reply = await this.page(page);
    if (!reply.ok) return reply;
    const { records, current = page, pages = page } = reply.data ?? {};
    const found = records?.find((report) => monthOf(report) === month);
    if (found) return this.report(found.id);
    return current < pages ? this.ofMonth(month, page + 1) : { ok: true, data: undefined };
  }
}

const monthOf = ({ reportDate }: Partial<MonthReport>) => formatTime(reportDate, 'yyyy-MM');

const ENTERED_FIELDS = [
  ...['author', 'mobile', 'securityName', 'comprehensive', 'production'],
  ...['securityActivityNum', 'securityPartakeNum'],
];

function isAsSent(report: FiledReport, sent: MonthReport): boolean {
  // The service may send the dates in another format.
  const [accidents, sentAccidents] = [report, sent].map(({ recordList }) =>
    recordList?.map((one) => ({ ...one, accidentDate: formatTime(one.accidentDate, 'yyyy-MM-dd') })),
  );
  const rows = (found: readonly object[] | undefined, entered: readonly object[], fields: readonly string[]) =>
    (found ?? []).length === entered.length &&
    entered.every((row) => found!.some((one) => hasSameValues(one, row, fields)));
  return (
    hasSameValues(report, sent, ENTERED_FIELDS) &&
    rows(report.accidentList, sent.accidentList, ['symAtypeId', 'deathNum', 'injuriesNum']) &&
    rows(accidents, sentAccidents!, ['accidentDate', 'accidentMark', 'accidentDescribe'])
  );
}
