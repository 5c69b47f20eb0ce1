import { Injectable, inject } from '@angular/core';
import type { Attachment } from '../../components/fields/field';
import { ApiService, UNREADABLE, listOf, pageOf, type Reply, type Rows } from '../../core/requests/api.service';
import type { QrcodeInfo } from '../../core/scan/qrcode.service';
import type { Time } from '../../core/texts/days';
import { looseList } from '../../core/texts/loose';
import { pathSegment } from '../../core/texts/texts';

/** One officer at one position of a school on one day. */
export interface PoliceSign {
  id: string;
  signPositionId?: string;
  signPositionName?: string;
  /** "2026-12-31 07:21:40" */
  signDate?: string;
  signoutDate?: string;
  /** Signed off: the log stays as it is. */
  signoutStatus?: boolean;
  /** Of an answer to a sign-in: it is the first of this day. */
  firstRecord?: boolean;
  createTime?: Time;
  /** Only the first entry counts. */
  log?: readonly { id: string; pinsContent?: string }[];
  files?: readonly SignFile[];
}

export interface SignFile extends Attachment {
  /** "0" picture, "1" clip, "2" voice note. */
  fileType: '0' | '1' | '2';
  /** Of a voice note, as seconds, m:s or h:m:s. */
  fileLength?: string;
  /** In words. */
  fileSize?: string;
  logId?: string;
}

/** What changes in the log of a sign-in. */
export interface LogChange {
  log: { id: string; pinsContent: string };
  /** The ids of stored files that go, joined by ",". */
  delFiles: string;
  /** Only new ones. */
  file: readonly SignFile[];
  /** Signs off. */
  signoutStatus: boolean;
}

/** Stands for police sign-ins in `changes` and `whenSent`. */
export const POLICE_SIGNIN = Symbol('police sign-in');

/** Where a patrol is gone on with, or read once it is over. */
export const pageFor = ({ signoutStatus }: PoliceSign) =>
  signoutStatus ? 'PoliceSigninDetailPage' : 'PoliceSigninAddPage';

export const textOf = ({ log }: PoliceSign): string => log?.[0]?.pinsContent ?? '';

export const isMedia = ({ fileType }: SignFile): boolean => fileType === '0' || fileType === '1';

/** The addresses of its pictures and clips. */
export const mediaOf = ({ files = [] }: PoliceSign): string[] => files.filter(isMedia).map(({ fileUrl }) => fileUrl);

/** The newest one, should there be several. */
export const voiceOf = ({ files = [] }: PoliceSign): SignFile | undefined =>
  files.findLast(({ fileType }) => fileType === '2');

/** The service may write no files as an empty text, and their types as numbers. What has no address is no file. */
function withFiles(sign: PoliceSign): PoliceSign {
  const files = looseList<SignFile>(sign.files).filter(({ fileUrl }) => fileUrl);
  return { ...sign, files: files.map((file) => ({ ...file, fileType: `${file.fileType}` })) };
}

/** The patrols of the signed-in officer at the current school. */
@Injectable({ providedIn: 'any' })
export class PoliceService {
  private readonly api = inject(ApiService);

  /** Pages count from 1. */
  async list(page: number): Promise<Reply<Rows<PoliceSign>>> {
    const url = '/v1/appapi/policepatrollog/page';
    const reply = await pageOf(this.api.businessGet<Rows<PoliceSign>>(url, { page }, 'sigin_url'));
    return reply.ok ? { ok: true, data: { ...reply.data, rows: reply.data.rows.map(withFiles) } } : reply;
  }

  /** All of a month, which is written as "2026-12". */
  ofMonth(month: string): Promise<Reply<PoliceSign[]>> {
    return listOf(this.post(`/findPoliceSigns/${month}`));
  }

  read(id: string): Promise<Reply<PoliceSign>> {
    return this.record(`/getSignDetail/${pathSegment(id)}`, { signId: id });
  }

  /** What the platform reads in the code of a position. */
  readCode(url: string): Promise<Reply<QrcodeInfo | undefined>> {
    return this.api.platform('/profile-app/v1/profile/qrscan', { url });
  }

  /** The record of today at this position, begun with the first sign-in. */
  signIn(position: Pick<PoliceSign, 'signPositionId' | 'signPositionName'>): Promise<Reply<PoliceSign>> {
    return this.record('/policeSign', position);
  }

  save(id: string, change: LogChange): Promise<Reply<unknown>> {
    return this.post(`/log/patrolSignOff/${pathSegment(id)}`, change);
  }

  private async record(path: string, args: unknown): Promise<Reply<PoliceSign>> {
    const reply = await this.post<PoliceSign | undefined>(path, args);
    if (!reply.ok) return reply;
    return reply.data?.id ? { ok: true, data: withFiles(reply.data) } : UNREADABLE;
  }

  private post<T>(path: string, args: unknown = {}): Promise<Reply<T>> {
    return this.api.businessPost(`/v1/sigin${path}`, args, 'sigin_url');
  }
}
