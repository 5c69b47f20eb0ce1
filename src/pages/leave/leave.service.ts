import { Injectable, inject } from '@angular/core';
import { ProfileService } from '../../core/profile.service';
import { ApiService, listOf, plain, type PageResult, type Reply } from '../../core/requests/api.service';
import { asLeft, holds, madeSince, type LostTry, type Once } from '../../core/requests/once';
import { pathSegment } from '../../core/texts/texts';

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
  picList?: { vacatePic?: string }[];
  processList?: LeaveStep[];
  /** Who took the steps. */
  userList?: { id: string; name?: string }[];
  disease?: { name?: string };
  /** The approver first. */
  owner?: { name?: string }[];
}

export type LeavePages = Reply<PageResult<Leave> | null>;

/** Where its pictures are: an entry may be without an address. */
export const picturesOf = (pictures: LeaveDetail['picList']): string[] =>
  (pictures ?? []).flatMap(({ vacatePic }) => vacatePic || []);

const REQUESTS = '/v1/appapi/studentvacateInfo';
/** By these a request is known again. */
const ASKED = ['userId', 'startTime', 'endTime', 'vacateCause'];

interface Filed {
  leave: Partial<Leave>;
  pictures: readonly string[];
}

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
  save(leave: Partial<Leave>, pictures: readonly string[]): Once<unknown, Filed> {
    const { id } = leave;
    const send = () => this.file(leave, pictures);
    if (!id) return { entered: { leave, pictures }, send, find: (lost) => this.filed(lost) };
    const [asked, said] = [{ ...leave, pictures }, [...ASKED, 'vacateCategory', 'disease', 'pictures', 'state']];
    // It may be granted before the parent has heard that it was filed.
    const find = async () =>
      (await this.as(id, asked, said)) ?? (await this.as(id, { ...asked, state: 'PASSED' }, said));
    return { send, find };
  }

  /** Takes back what nobody has decided on yet. */
  withdraw(leave: Leave): Once<unknown> {
    return this.step('updateState', leave, { state: 'RETURN' });
  }

  decide(leave: Leave, state: 'PASSED' | 'REFUSED', remark: string): Once<unknown> {
    return this.step('leaveProUpdateState', leave, { state, remark });
  }

  cancel(leave: Leave, remark: string): Once<unknown> {
    return this.step('leaveProCancel', leave, { state: 'RETURN', remark });
  }

  private get<T>(path: string, params = {}): Promise<Reply<T>> {
    return this.api.businessGet(REQUESTS + path, params, 'attendance_url');
  }

  private async file(studentVacateInfo: Partial<Leave>, pictures: readonly string[]): Promise<Reply<unknown>> {
    const body = { studentVacateInfo, vacatePics: pictures.map((vacatePic) => ({ vacatePic })) };
    const reply = await plain(this.api.businessPost(`${REQUESTS}/save`, body, 'attendance_url'), '提交失败，请重试');
    const { id } = studentVacateInfo;
    if (reply.ok || !reply.refused || !id) return reply;
    const granted = await this.as(id, { state: 'PASSED' });
    return granted?.ok ? { ...reply, message: '该请假已审批同意，不能重新提交' } : reply;
  }

  private step(path: string, leave: Leave, left: Pick<Leave, 'state' | 'remark'>): Once<unknown> {
    const body = { ...leave, ...left, processState: left.state };
    const url = `${REQUESTS}/${path}`;
    return {
      send: () => plain(this.api.businessPost(url, body, 'attendance_url', 'put'), '处理失败，请重试'),
      find: () => this.as(leave.id, left),
    };
  }

  /** The request, if it is as a step leaves it. */
  private as(id: string, left: object, fields = Object.keys(left)): Promise<Reply<LeaveDetail> | undefined> {
    return asLeft(this.read(id), ({ vacateInfo, picList }) =>
      holds({ ...vacateInfo, pictures: picturesOf(picList) }, left, fields),
    );
  }

  /** Finds the request that a lost attempt has filed, by what rows are sure to hold. One withdrawn since doesn't count. */
  private async filed(lost: LostTry<Filed>): Promise<Reply<Leave> | undefined> {
    const isSame = (row: Leave, { leave }: Filed) =>
      holds(row, leave, ['name', 'vacateCategory', 'startTime', 'endTime']);
    const states = ['CREATED', 'PASSED', 'REFUSED'] as const;
    const replies = await Promise.all(states.map((state) => madeSince(this.own(state, 1), lost, isSame)));
    return replies.find((reply) => reply?.ok) ?? replies.find(Boolean);
  }
}
