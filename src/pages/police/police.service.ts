import { Injectable, inject } from '@angular/core';
import type { Attachment } from '../../components/fields/field';
import { ApiService, UNREADABLE, listOf, pageOf, type Reply, type Rows } from '../../core/requests/api.service';
import type { QrcodeInfo } from '../../core/scan/qrcode.service';
import type { Time } from '../../core/texts/days';
import { parseList } from '../../core/texts/loose';
import { pathSegment } from '../../core/texts/texts';

/** An officer's patrol at one position on one day, from sign-in to sign-off. */
export interface PoliceSign {
  id: string;
  signPositionId?: string;
  signPositionName?: string;
  /** "2026-12-31 07:21:40" */
  signDate?: string;
  signoutDate?: string;
  /** Whether the officer has signed off. The log is then final. */
  signoutStatus?: boolean;
  /** Only in the reply to a sign-in: whether it created this record. */
  firstRecord?: boolean;
  createTime?: Time;
  /** Only the first entry is used. */
  log?: readonly { id: string; pinsContent?: string }[];
  files?: readonly SignFile[];
}

export interface SignFile extends Attachment {
  /** "0" picture, "1" clip, "2" voice note. */
  fileType: '0' | '1' | '2';
  /** The length of a voice note as seconds, m:s or h:m:s. */
  fileLength?: string;
  /** Such as "1.000 KB". */
  fileSize?: string;
  logId?: string;
}

export interface LogChange {
  log: { id: string; pinsContent: string };
  /** Ids of the stored files to delete, joined by ",". */
  delFiles: string;
  /** The new files. */
  file: readonly SignFile[];
  /** Whether the officer signs off with this change. */
  signoutStatus: boolean;
}

/** Identifies police sign-ins in the option `changes` of `action`, and in `whenChanged`. */
export const POLICE_SIGNIN = Symbol('police sign-in');

/** Returns the page with the log's form or, after the sign-off, with its details. */
export const pageFor = ({ signoutStatus }: PoliceSign) =>
  signoutStatus ? 'PoliceSigninDetailPage' : 'PoliceSigninAddPage';

export const textOf = ({ log }: PoliceSign): string => log?.[0]?.pinsContent ?? '';

export const isMedia = ({ fileType }: SignFile): boolean => fileType === '0' || fileType === '1';

export const mediaOf = ({ files = [] }: PoliceSign): string[] => files.filter(isMedia).map(({ fileUrl }) => fileUrl);

/** Returns the last voice note, which is the newest. */
export const voiceOf = ({ files = [] }: PoliceSign): SignFile | undefined =>
  files.findLast(({ fileType }) => fileType === '2');

/** The service may send numeric file types, files without a URL, and an empty text instead of a list. */
function withFiles(sign: PoliceSign): PoliceSign {
  const files = parseList<SignFile>(sign.files).filter(({ fileUrl }) => fileUrl);
  return { ...sign, files: files.map((file) => ({ ...file, fileType: `${file.fileType}` })) };
}

/** The user's own patrols in the selected school. */
@Injectable({ providedIn: 'any' })
export class PoliceService {
  private readonly api = inject(ApiService);

  /** Pages count from 1. */
  async list(page: number): Promise<Reply<Rows<PoliceSign>>> {
    const url = '/v1/appapi/policepatrollog/page';
    const reply = await pageOf(this.api.businessGet<Rows<PoliceSign>>(url, { page }, 'sigin_url'));
    return reply.ok ? { ok: true, data: { ...reply.data, rows: reply.data.rows.map(withFiles) } } : reply;
  }

  /** Returns the patrols of a month such as "2026-12". */
  ofMonth(month: string): Promise<Reply<PoliceSign[]>> {
    return listOf(this.post(`/findPoliceSigns/${month}`));
  }

  read(id: string): Promise<Reply<PoliceSign>> {
    return this.record(`/getSignDetail/${pathSegment(id)}`, { signId: id });
  }

  /** Lets the platform decode the QR code of a position. */
  readCode(url: string): Promise<Reply<QrcodeInfo | undefined>> {
    return this.api.platform('/profile-app/v1/profile/qrscan', { url });
  }

  /** Returns today's record for the position. The first sign-in creates it. */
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
