import { Injectable, inject } from '@angular/core';
import { ProfileService } from '../../core/profile.service';
import { ApiService, listOf, withRefusalText, type PageResult, type Reply } from '../../core/requests/api.service';
import {
  RECORD_CHANGED,
  findChanged,
  hasSameValues,
  findCreated,
  type LostAttempt,
  type Once,
} from '../../core/requests/once';
import { pathSegment } from '../../core/texts/texts';

/** RETURN: the applicant withdrew the leave, or the approver cancelled it. */
export type LeaveState = 'CREATED' | 'APPROVALING' | 'PASSED' | 'REFUSED' | 'RETURN';

/**
 * A pupil's leave. Times are epoch seconds. Requests that change a leave send back all its fields, also those not
 * declared here.
 */
export interface Leave {
  id: string;
  /** The member id of the pupil. */
  userId?: string;
  name?: string;
  photo?: string;
  /** The member id of the head teacher, who decides on the leave. */
  ownerId?: string;
  /** Anything but "sickLeave" is personal leave. */
  vacateCategory?: string;
  disease?: string;
  vacateCause?: string;
  startTime?: number;
  endTime?: number;
  createTime?: number;
  createBy?: string;
  state: LeaveState;
  /** The approver's remark on the decision or the cancellation. */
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
  /** The people who took the steps. */
  userList?: { id: string; name?: string }[];
  disease?: { name?: string };
  /** The approver is the first entry. */
  owner?: { name?: string }[];
}

export type LeavePages = Reply<PageResult<Leave> | null>;

/** Returns the URLs of the pictures. Some entries have no URL. */
export const picturesOf = (pictures: LeaveDetail['picList']): string[] =>
  (pictures ?? []).flatMap(({ vacatePic }) => vacatePic || []);

const PATH = '/v1/appapi/studentvacateInfo';
const ENTERED_FIELDS = ['userId', 'startTime', 'endTime', 'vacateCategory', 'disease', 'vacateCause'];
const RESUBMITTED = { ...RECORD_CHANGED, message: '该请假已重新提交，请查看' };

interface Submission {
  leave: Partial<Leave>;
  pictures: readonly string[];
}

/** Pupils' leave, kept by the attendance service. */
@Injectable({ providedIn: 'any' })
export class LeaveService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  private get memberId(): string {
    return this.profile.currentRet()?.domainUserId ?? '';
  }

  ownLeaves(state: LeaveState, page: number): Promise<LeavePages> {
    return this.get('/pageForState', { page, state, creatorId: this.memberId });
  }

  /** Returns the leaves for which the user is the approver. With `everywhere`, those of all schools. */
  leavesToApprove(state: LeaveState, page: number, everywhere = false): Promise<LeavePages> {
    const search = everywhere ? { searchType: 'multiple' } : {};
    return this.get('/page', { page, state, ownerId: this.memberId, ...search });
  }

  read(id: string): Promise<Reply<LeaveDetail>> {
    return withRefusalText(this.get(`/${pathSegment(id)}`));
  }

  diseases(): Promise<Reply<{ id: string; name?: string }[]>> {
    return listOf(this.api.businessGet('/v1/appapi/vacateDisease/getVacateDiseaseList', {}, 'attendance_url'));
  }

  /** Submits a new leave, or resubmits one that has an `id`. */
  save(leave: Partial<Leave>, pictures: readonly string[]): Once<unknown, Submission> {
    const { id } = leave;
    const send = () => this.submit(leave, pictures);
    if (!id) return { content: { leave, pictures }, send, find: (lost) => this.findNew(lost) };
    const values = { ...leave, pictures };
    const fields = [...ENTERED_FIELDS, 'pictures', 'state'];
    // The approver may have granted the leave since the lost attempt.
    const find = async () =>
      (await this.findWith(id, values, fields)) ?? (await this.findWith(id, { ...values, state: 'PASSED' }, fields));
    return { send, find };
  }

  /** Withdraws a leave that nobody has decided on yet. */
  withdraw(leave: Leave): Once<unknown> {
    return this.changeState('updateState', leave, { state: 'RETURN' });
  }

  /** Sends nothing if the applicant has resubmitted the leave since the approver saw it. */
  decide(leave: Leave, state: 'PASSED' | 'REFUSED', remark: string): Once<unknown> {
    const { send, find } = this.changeState('leaveProUpdateState', leave, { state, remark });
    return {
      send: async () => {
        const seen = await this.findWith(leave.id, leave, [...ENTERED_FIELDS, 'createTime']);
        return seen?.ok ? send() : (seen ?? RESUBMITTED);
      },
      find,
    };
  }

  cancel(leave: Leave, remark: string): Once<unknown> {
    return this.changeState('leaveProCancel', leave, { state: 'RETURN', remark });
  }

  private get<T>(path: string, params = {}): Promise<Reply<T>> {
    return this.api.businessGet(PATH + path, params, 'attendance_url');
  }

  private async submit(studentVacateInfo: Partial<Leave>, pictures: readonly string[]): Promise<Reply<unknown>> {
    const body = { studentVacateInfo, vacatePics: pictures.map((vacatePic) => ({ vacatePic })) };
    const reply = await withRefusalText(
      this.api.businessPost(`${PATH}/save`, body, 'attendance_url'),
      '提交失败，请重试',
    );
    const { id } = studentVacateInfo;
    if (reply.ok || !reply.refused || !id) return reply;
    const granted = await this.findWith(id, { state: 'PASSED' });
    return granted?.ok ? { ...reply, message: '该请假已审批同意，不能重新提交' } : reply;
  }

  private changeState(path: string, leave: Leave, changes: Pick<Leave, 'state' | 'remark'>): Once<unknown> {
    const body = { ...leave, ...changes, processState: changes.state };
    const url = `${PATH}/${path}`;
    return {
      send: () => withRefusalText(this.api.businessPost(url, body, 'attendance_url', 'put'), '处理失败，请重试'),
      find: () => this.findWith(leave.id, changes),
    };
  }

  /** Returns the leave, or undefined if any of `fields` differs from `values`. */
  private findWith(id: string, values: object, fields = Object.keys(values)): Promise<Reply<LeaveDetail> | undefined> {
    return findChanged(this.read(id), ({ vacateInfo, picList }) =>
      hasSameValues({ ...vacateInfo, pictures: picturesOf(picList) }, values, fields),
    );
  }

  /**
   * Finds the leave that a lost attempt has created, unless the leave was withdrawn or cancelled. Compares only fields
   * that lists contain.
   */
  private async findNew(lost: LostAttempt<Submission>): Promise<Reply<Leave> | undefined> {
    const isSame = (row: Leave, { leave }: Submission) =>
      hasSameValues(row, leave, ['name', 'vacateCategory', 'startTime', 'endTime']);
    const states = ['CREATED', 'PASSED', 'REFUSED'] as const;
    const replies = await Promise.all(states.map((state) => findCreated(this.ownLeaves(state, 1), lost, isSame)));
    return replies.find((reply) => reply?.ok) ?? replies.find(Boolean);
  }
}
