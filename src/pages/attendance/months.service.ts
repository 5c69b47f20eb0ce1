import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';
import { AttendanceService, type Punch } from './attendance.service';
import { daysOf, type Day, type MonthKind, type MonthQuery, type MonthReply } from './month-kinds';

export interface Child {
  id: string;
  name: string;
  photo?: string;
  gradeName?: string;
  className?: string;
}

export interface MonthData {
  /** By status. */
  counts: Record<number, number>;
  presentDays: number | undefined;
  days: Day[];
  department?: string;
}

export interface PunchDetail {
  user?: {
    name?: string;
    photo?: string;
    profile?: { avatar?: string };
    grade?: { name?: string };
    classRoom?: { name?: string };
    organizations?: { name?: string }[];
  };
  attendanceRecord?: Partial<Punch> & { userType?: string };
}

@Injectable({ providedIn: 'any' })
export class MonthsService {
  private readonly api = inject(ApiService);
  private readonly attendance = inject(AttendanceService);

  async month(kind: MonthKind, query: MonthQuery): Promise<Reply<MonthData>> {
    const reply = await this.attendance.get<MonthReply | null>(`attendancerecord/${kind.path}`, kind.params(query));
    if (!reply.ok) return reply;
    const data = reply.data ?? {};
    const days = daysOf(kind, data);
    const counts = Object.entries(kind.counts).map(([status, name]) => [status, data[name] ?? 0]);
    return {
      ok: true,
      data: {
        counts: Object.fromEntries(counts),
        presentDays: kind.presentDays(data, days, query),
        days,
        department: data.userInfo?.organizations?.[0]?.name,
      },
    };
  }

  punch(id: string): Promise<Reply<PunchDetail | null>> {
    return this.attendance.get(`attendancerecord/app/${pathSegment(id)}`, {});
  }

  children(domain: string): Promise<Reply<Child[]>> {
    return listOf(this.api.platform(`/v1/school/student/studentList?domain=${encodeURIComponent(domain)}`));
  }
}
