import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PageResult, type Reply } from '../../core/api.service';
import { pathSegment } from '../../core/texts';

const REPORTS = '/v1/webapi/monthlyreport';

/** How many came to harm in accidents of one type. */
export interface AccidentTypeCount {
  symAtypeId: string;
  symAtypeName: string;
  /** Text while it is typed. */
  deathNum: number | string;
  injuriesNum: number | string;
  /** Chosen to be filled in. */
  state: boolean;
}

/** One accident. Days are texts like "2026-12-31 09:30:00". */
export interface AccidentRecord {
  accidentDate: string;
  /** What happened. */
  accidentMark: string;
  /** Who died or was injured. */
  accidentDescribe: string;
}

export interface MonthReport {
  orgId: string;
  orgName: string;
  reportTitle: string;
  /** Who is responsible for safety. */
  securityName: string;
  author: string;
  mobile: string;
  securityActivityNum: string | number;
  securityPartakeNum: string | number;
  /** On petitions, stability and governance. */
  comprehensive: string;
  production: string;
  reportStatus: number;
  enabled: boolean;
  /** A day of the month that it is about. */
  reportDate: string;
  accidentList: readonly AccidentTypeCount[];
  recordList: readonly AccidentRecord[];
}

/** A report as its service tells it, who may leave something out. */
export interface FiledReport extends Partial<MonthReport> {
  id: string;
  /** In seconds. */
  createTime?: number;
}

/** What is known of a month before it is reported. */
export interface MonthCheck {
  /** It has a report already. */
  flag?: boolean;
  trainCount?: number;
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

  /** For a month like "2026-12". */
  check(month: string): Promise<Reply<MonthCheck | null>> {
    return this.api.businessGet(`${REPORTS}/isExsit`, { reportDate: month });
  }

  accidentTypes(): Promise<Reply<{ id: string; accidentName?: string }[]>> {
    return listOf(this.api.businessGet('/v1/webapi/monthlyreportaccidenttype/findAllApp'));
  }

  save(report: MonthReport): Promise<Reply<unknown>> {
    return this.api.businessPost(`${REPORTS}/app`, report);
  }
}
