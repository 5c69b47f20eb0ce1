import { Injectable, inject } from '@angular/core';
import { ApiService, CONNECTION_LOST, listOf, type PageResult, type Reply } from '../../core/requests/api.service';
import { NAMELESS, pathSegment } from '../../core/texts/texts';

export interface Terminal {
  address: string;
  name: string;
  volume?: number | string;
  /** True only if the terminal can be reached. */
  onLine?: unknown;
}

export interface Zone {
  name: string;
  itcTerminalList: Terminal[];
}

/** A piece of music or a recording that the loudspeakers can play. */
export interface Piece {
  kind: 'music' | 'recording';
  id?: string | number;
  name: string;
  url: string;
  /** In seconds, as a number or as text. */
  length?: number | string;
  /** The broadcast server's key for a piece of music. */
  musicKey?: string;
  /** When a recording was saved, in epoch seconds. */
  createTime?: number;
}

export interface MusicGroup {
  groupName: string;
  pieces: Piece[];
}

interface Music {
  musicName: string;
  musicLength?: number | string;
  musicUrl: string;
  musicKey: string;
}

/** A recording as the business platform stores it. */
export interface Recording {
  id: number;
  recordName: string;
  recordUrl: string;
  recordLength?: number | string;
  createTime?: number;
  recordGroupId: number;
  recordType: string;
}

/** Lets the app find a running broadcast after a restart. */
export interface PlayLog {
  id: number;
  logHashKey: string;
  /** 1: started. 0: stopped by the user. */
  logStatus: number;
  taskName: string;
  /** The planned end (not a length), in epoch milliseconds. */
  playLength?: number;
  playLengthStr?: number | string;
  /** Epoch seconds. */
  createTime: number;
}

interface ServerConfig {
  serverAddress: string;
  serverPort?: number | string;
}

const SERVER_LOST = '连接广播服务器失败';
const REFUSED = '操作失败，请重试';

export async function withMessages<T>(request: Promise<Reply<T>>, lost: string, refused: string): Promise<Reply<T>> {
  const reply = await request;
  return reply.ok ? reply : { ...reply, message: reply.refused ? refused : lost };
}

export function addressOf({ serverAddress, serverPort }: ServerConfig): string {
  return serverAddress.replace(/\/$/, '') + (serverPort ? `:${serverPort}` : '');
}

export const pieceOf = ({ id, recordName, recordUrl, recordLength, createTime }: Recording): Piece => {
  return { kind: 'recording', id, name: recordName, url: recordUrl, length: recordLength, createTime };
};

/** Methods with the parameter `server` call the broadcast server at this address, all others the business platform. */
@Injectable({ providedIn: 'any' })
export class BroadcastService {
  private readonly api = inject(ApiService);

  async server(): Promise<Reply<string>> {
    const configs = this.api.businessGet<PageResult<ServerConfig> | undefined>('/v1/webapi/broadcastconfig/page');
    const reply = await withMessages(configs, SERVER_LOST, '广播系统连接失败');
    if (!reply.ok) return reply;
    const config = reply.data?.records?.[0];
    if (!config?.serverAddress) return { ok: false, refused: false, status: 0, message: '获取服务器地址失败' };
    return { ok: true, data: addressOf(config) };
  }

  signIn(server: string): Promise<Reply<unknown>> {
    return withMessages(this.api.broadcastPost(`${server}/v1/broadcast/login`), SERVER_LOST, '登录广播服务器失败');
  }

  /** Terminals without an address can't play anything and are left out. */
  async zones(server: string): Promise<Reply<Zone[]>> {
    const reply = await listOf(this.api.broadcastGet<Partial<Zone>[] | null>(`${server}/v1/broadcast/getZone`));
    if (!reply.ok) return reply;
    const named = <T extends { name?: string }>(one: T) => ({ ...one, name: one.name || NAMELESS });
    const data = reply.data.map((zone) => ({
      ...named(zone),
      itcTerminalList: (zone.itcTerminalList ?? []).filter(({ address }) => address?.trim()).map(named),
    }));
    return { ok: true, data };
  }

  /** Returns the `hashKey` for `stop` and `volume`. */
  play(server: string, { kind, url, musicKey }: Piece, terminals: readonly string[]): Promise<Reply<string>> {
    const ipv4 = terminals.join(',');
    if (kind === 'recording') return withMessages(this.playFile(server, url, ipv4), '广播连接失败', '录音发送失败');
    const music = { ipv4, url, musicKey };
    const sent = this.api.broadcastPost<string>(`${server}/v1/broadcast/play/mp3`, music);
    return withMessages(sent, '广播连接失败', '广播发送失败');
  }

  /** Plays an uploaded voice message, which the user can't stop. */
  speak(server: string, url: string, terminals: readonly string[]): Promise<Reply<unknown>> {
    return withMessages(this.playFile(server, url, terminals.join(',')), '广播服务器连接失败，请稍后再试', REFUSED);
  }

  private playFile(server: string, url: string, ipv4: string): Promise<Reply<string>> {
    return this.api.broadcastPost(`${server}/v1/broadcast/play/record`, { ipv4, url, isConvert: true });
  }

  stop(server: string, hashKey: string, kind: Piece['kind']): Promise<Reply<unknown>> {
    const sent = this.api.broadcastPost(`${server}/v1/broadcast/play/control`, { hashKey, operate: '0' });
    return withMessages(sent, kind === 'music' ? '停止广播失败，请重试' : '停止录音广播失败', REFUSED);
  }

  volume(server: string, hashKey: string, volume: number): Promise<Reply<unknown>> {
    const sent = this.api.broadcastPost(`${server}/v1/broadcast/play/volume`, { hashKey, volume: `${volume}` });
    return withMessages(sent, '广播服务器连接失败，请稍后再试', '广播服务器连接失败，请重试');
  }

  async music(): Promise<Reply<MusicGroup[]>> {
    const groups = this.api.businessGet<{ groupName: string; musics?: Music[] }[]>(
      '/v1/webapi/broadcastgroup/getGroupMusicList',
    );
    const reply = await listOf(groups);
    if (!reply.ok) return reply;
    const data = reply.data.map(({ groupName, musics = [] }) => ({
      groupName,
      pieces: musics.map(({ musicName, musicLength, musicUrl = '', musicKey }): Piece => {
        const url = encodeURI(musicUrl);
        return { kind: 'music', id: musicKey, name: musicName, url, length: musicLength, musicKey };
      }),
    }));
    return { ok: true, data };
  }

  recordings(): Promise<Reply<Recording[]>> {
    return listOf(this.api.businessGet<Recording[]>('/v1/webapi/broadcastrecord/findAll'));
  }

  addRecording(recording: Pick<Recording, 'recordName' | 'recordUrl' | 'recordLength'>): Promise<Reply<unknown>> {
    const args = { recordGroupId: 1, recordType: '1', ...recording };
    return withMessages(this.api.businessPost('/v1/webapi/broadcastrecord', args), CONNECTION_LOST, '保存失败');
  }

  rename(recording: Recording, recordName: string): Promise<Reply<unknown>> {
    const sent = this.api.businessPost('/v1/webapi/broadcastrecord', { ...recording, recordName }, '', 'put');
    return withMessages(sent, CONNECTION_LOST, '重命名失败，请重试');
  }

  remove({ id }: Recording): Promise<Reply<unknown>> {
    const sent = this.api.businessDelete(`/v1/webapi/broadcastrecord/${pathSegment(id)}`);
    return withMessages(sent, CONNECTION_LOST, '删除失败，请重试');
  }

  /** Returns the log of the member's last broadcast, or an empty object if there is none. */
  lastLog(createBy: string): Promise<Reply<Partial<PlayLog> | undefined>> {
    return this.api.businessGet('/v1/webapi/broadcastlog/page', { createBy });
  }

  openLog(log: Omit<PlayLog, 'id' | 'logStatus' | 'createTime'>): Promise<Reply<Pick<PlayLog, 'id'> | undefined>> {
    return this.api.businessPost('/v1/webapi/broadcastlog', { ...log, logStatus: 1 });
  }

  closeLog(id: number): Promise<Reply<unknown>> {
    return this.api.businessPost('/v1/webapi/broadcastlog', { id, logStatus: 0 }, '', 'put');
  }
}
