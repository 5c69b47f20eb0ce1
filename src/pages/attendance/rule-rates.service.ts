import { Injectable, inject } from '@angular/core';
import { listOf, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';
import { AttendanceService } from './attendance.service';
import type { PunchNumbers } from './rates';

export interface AttendanceRule {
  attendanceRuleId: string;
  attendanceRuleName?: string;
  userType: 'STUDENT' | 'STAFF';
}

export interface RuleGrade {
  gradeId: string;
  gradeName?: string;
}

/** A rule on one day, for the whole school or one grade. */
export interface RuleDay {
  /** "yyyy-MM-dd" */
  date: string;
  rule: AttendanceRule;
  gradeId?: string;
}

/** A time when an attendance rule requires a punch. */
export interface PunchPoint extends PunchNumbers {
  id: string;
  planItemId: string;
  planItemName?: string;
  planItemTime?: string;
  /** The number of the punch point in its rule, from 1. */
  sort?: number;
}

export interface GroupNumbers extends PunchNumbers {
  className?: string;
  organizationName?: string;
}

@Injectable({ providedIn: 'any' })
export class RuleRatesService {
  private readonly attendance = inject(AttendanceService);

  rules(date: string): Promise<Reply<AttendanceRule[]>> {
    return this.list('distinct/date', { date }, '获取考勤规则失败');
  }

  grades(date: string, ruleId: string): Promise<Reply<RuleGrade[]>> {
    return this.list('distinct/date/grade', { date, ruleId }, '获取年级失败');
  }

  points({ date, rule, gradeId }: RuleDay): Promise<Reply<PunchPoint[]>> {
    const type = gradeId === undefined ? 'all' : 'grade';
    return this.list(`${pathSegment(rule.attendanceRuleId)}/detail`, { date, type, gradeId: gradeId ?? '' });
  }

  /** Returns the `GroupNumbers` of each class or department at a punch point. */
  groups({ date, rule, gradeId = '' }: RuleDay, planItemId: string): Promise<Reply<GroupNumbers[]>> {
    const of = rule.userType === 'STAFF' ? { type: 'org', gradeId: '' } : { type: 'class', gradeId };
    return this.list(`${pathSegment(rule.attendanceRuleId)}/detail`, { date, ...of, planItemId });
  }

  private async list<T>(path: string, params: object, refusal?: string): Promise<Reply<T[]>> {
    const reply = await listOf(this.attendance.get<T[] | null>(`attendancesummary/${path}`, params));
    return !reply.ok && reply.refused && refusal ? { ...reply, message: refusal } : reply;
  }
}
