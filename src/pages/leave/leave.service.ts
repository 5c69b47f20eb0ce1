import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PageResult, type Reply } from '../../core/api.service';
import { ProfileService } from '../../core/profile.service';
import { pathSegment } from '../../core/texts';

/** Where a request stands, and what each of its steps has led to. */
export type LeaveState = 'CREATED' | 'APPROVALING' | 'PASSED' | 'REFUSED' | 'RETURN';

/** A pupil's leave as it was asked for. It goes back to the service as whole as it came. Times are epoch seconds. */
export interface Leave {
  id: string;
  /** The pupil. */
  userId?: string;
  name?: string;
  photo?: string;
  /** The class's head teacher, who grants it. */
  ownerId?: string;
  /** Anything but "sickLeave" is personal. */
  vacateCategory?: string;
  disease?: string;
  vacateCause?: string;
  startTime?: number;
  endTime?: number;
  createTime?: number;
  createBy?: string;
  state: LeaveState;
  /** Of the approver: an opinion, or why a granted leave was cancelled. */
  remark?: string;
}

export interface LeaveStep {
  state: LeaveState;
  createBy?: string;
  createTime?: number;
  photo?: string;
}

export interface LeaveDetail {
  vacateInfo: Leave;
  picList?: { vacatePic: string }[];
  processList?: LeaveStep[];
  /** Who took the steps. */
  userList?: { id: string; name?: string }[];
  disease?: { name?: string };
  /** The approver first. */
  owner?: { name?: string }[];
}

export type LeavePages = Reply<PageResult<Leave> | null>;

const REQUESTS = '/v1/appapi/studentvacateInfo';

/** Leave of pupils, as the attendance service keeps it. */
@Injectable({ providedIn: 'any' })
export class LeaveService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  private get member(): string {
    return this.profile.currentRet()?.domainUserId ?? '';
  }

  /** What the user has asked for. */
  own(state: LeaveState, page: number): Promise<LeavePages> {
    return this.get('/pageForState', { page, state, creatorId: this.member });
  }

  /** What the user is to grant or has granted: here, or in all schools. */
  toApprove(state: LeaveState, page: number, everywhere = false): Promise<LeavePages> {
    const search = everywhere ? { searchType: 'multiple' } : {};
    return this.get('/page', { page, state, ownerId: this.member, ...search });
  }

  read(id: string): Promise<Reply<LeaveDetail>> {
    return this.get(`/${pathSegment(id)}`);
  }

  diseases(): Promise<Reply<{ id: string; name?: string }[]>> {
    return listOf(this.api.businessGet('/v1/appapi/vacateDisease/getVacateDiseaseList', {}, 'attendance_url'));
  }

  /** Files a request, or once more the one whose `id` the record has. */
  save(studentVacateInfo: object, pictures: readonly string[]): Promise<Reply<unknown>> {
    const vacatePics = pictures.map((vacatePic) => ({ vacatePic }));
    return this.api.businessPost(`${REQUESTS}/save`, { studentVacateInfo, vacatePics }, 'attendance_url');
  }

  /** Takes back what nobody has decided on yet. */
  withdraw(leave: Leave): Promise<Reply<unknown>> {
    return this.change('updateState', leave, 'RETURN');
  }

  decide(leave: Leave, state: 'PASSED' | 'REFUSED', remark: string): Promise<Reply<unknown>> {
    return this.change('leaveProUpdateState', { ...leave, remark }, state);
  }

  cancel(leave: Leave, remark: string): Promise<Reply<unknown>> {
    return this.change('leaveProCancel', { ...leave, remark }, 'RETURN');
  }

  private get<T>(path: string, params = {}): Promise<Reply<T>> {
    return this.api.businessGet(REQUESTS + path, params, 'attendance_url');
  }

  private change(path: string, leave: Leave, state: LeaveState): Promise<Reply<unknown>> {
    return this.api.businessPost(
      `${REQUESTS}/${path}`,
      { ...leave, state, processState: state },
      'attendance_url',
      'put',
    );
  }
}
