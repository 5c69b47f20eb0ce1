import { Injectable, inject } from '@angular/core';
import { AccountService } from '../account/account.service';
import { UtilService } from '../dialogs/util.service';
import { FEATURES, featureOf, isAreaApp, roleOf, type Question } from '../features/features';
import { ProfileService, type Relation } from '../profile.service';
import { ApiService, LOST, type PagedRows, type PageResult, type Reply } from '../requests/api.service';
import { HttpService } from '../requests/http.service';
import type { ChangingApp } from '../requests/sent';
import { EquipmentService, type DeviceItem } from '../school/equipment.service';
import type { SchoolArea } from '../school/school-area';
import { SettingService } from '../setting.service';
import { pathSegment } from '../texts/texts';

/** What the platform reads in a code. */
export interface QrcodeInfo {
  /** "area", "equipment", "report" (where a police officer signs in) or "bind" (somebody to be bound to an account). */
  scene: string;
  domain: string;
  params: { id: string; name?: string; type?: string; userId?: string; userName?: string };
}

/** An open record of an area, as its own service returns it, with what a list of mixed records shows. */
export interface AreaTaskRow extends Record<string, unknown> {
  id: string;
  createBy?: string;
  domain?: string;
  description?: string;
  /** Addresses joined by ",". */
  images?: string;
  state?: string;
  createTime?: number;
  showType: string;
  showTypeId: ChangingApp;
  showCreateName?: string;
  showAreaName?: string;
}

/** An area, its `codeSupport` as app ids, with its open records; without `list` when no search was answered. */
export interface AreaTasks {
  area: SchoolArea;
  list?: AreaTaskRow[];
}

export interface ScannedDevice {
  id: string;
  equipment: DeviceItem;
  /** Its open repair, or "". */
  taskId: string;
}

type Kind = Pick<AreaTaskRow, 'showType' | 'showTypeId'>;

interface AreaName {
  id?: string;
  name: string;
}

/** The module services answer with `data`, the business platform with `result`. */
interface SearchReply {
  data?: PagedRows<{
    id: string;
    name?: string;
    areaId?: string;
    creator?: { name: string };
    area?: AreaName | AreaName[];
  }>;
  result?: PageResult<{ id: string; regionId: string; updateBy: string; regionName: string }>;
}

export const UNKNOWN = '不支持扫此类型二维码';
const TIME_OUT = 60_000;

/** Why a code leads nowhere, as the user is told. */
class Refused extends Error {
  constructor(
    reason: string,
    readonly as: 'alert' | 'toast',
  ) {
    super(reason);
  }
}

export function refuse(reason: string, as: 'alert' | 'toast' = 'alert'): never {
  throw new Refused(reason, as);
}

/** Finds out what a scanned code stands for, in the school that it belongs to. */
@Injectable({ providedIn: 'any' })
export class QrcodeService {
  private readonly account = inject(AccountService);
  private readonly api = inject(ApiService);
  private readonly devices = inject(EquipmentService);
  private readonly http = inject(HttpService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);

  /**
   * An area (with `checkTask`: with its open records) or a device; false when the code was refused, which the user has
   * been told then. The school of the code has become the current one.
   */
  checkQrcode(text: string, checkTask: true): Promise<AreaTasks | ScannedDevice | false>;
  checkQrcode(text: string, checkTask?: false): Promise<SchoolArea | ScannedDevice | false>;
  async checkQrcode(text: string, checkTask = false): Promise<SchoolArea | AreaTasks | ScannedDevice | false> {
    return (await this.understand((enter) => this.resolve(text, checkTask, enter))) ?? false;
  }

  /**
   * Covers the screen until it is clear what a code stands for; `find` enters its school. Nothing when the code was
   * refused, which the user is told, or when the user hasn't waited: then the school is the former one again.
   */
  async understand<T>(find: (enter: (domain: string) => void) => Promise<T>): Promise<T | undefined> {
    const former = this.profile.currentRet();
    let entered = former;
    const enter = (domain: string) => {
      void this.profile.changeDomain(domain);
      entered = this.profile.currentRet();
    };
    const uncover = this.util.presentLoading('');
    const found = await find(enter).catch((error) => {
      if (error instanceof Refused) return error;
      console.debug(error);
      return new Refused(UNKNOWN, 'alert');
    });
    if (!uncover()) {
      if (entered === this.profile.currentRet()) this.profile.enter(former);
    } else if (!(found instanceof Refused)) return found;
    else if (found.as === 'alert') this.util.presentAlert(found.message);
    else this.util.presentToast(found.message);
    return undefined;
  }

  /** What the platform reads in a code of the user's schools; others are refused. */
  async read(text: string): Promise<QrcodeInfo> {
    const code = await this.ask(this.api.platform<QrcodeInfo>('/v1/profile/qrscan', { url: text }));
    return (await this.account.belongsTo(code.domain)) ? code : refuse(UNKNOWN);
  }

  private async resolve(
    text: string,
    checkTask: boolean,
    enter: (domain: string) => void,
  ): Promise<SchoolArea | AreaTasks | ScannedDevice> {
    const { scene, domain, params } = await this.read(text);
    if (scene !== 'area' && scene !== 'equipment') return refuse(`${UNKNOWN}，再试试吧`);
    enter(domain);
    if (scene === 'equipment') return this.getEquipmentDetail(params.id);
    const area = await this.getSupport(params.id);
    return checkTask ? this.getTask(area) : area;
  }

  private async getSupport(id: string): Promise<SchoolArea> {
    const path = `/v1/area/${pathSegment(id)}/readByIdentity`;
    const area = await this.ask(this.api.module<SchoolArea>('danger_url', path), '二维码解析失败');
    if (area.enabled === false) return refuse('该区域已禁用');
    return area;
  }

  private async getEquipmentDetail(id: string): Promise<ScannedDevice> {
    const equipment = await this.ask(this.devices.unit(id));
    const taskId = await this.ask(this.devices.openRepair(equipment.id));
    return { id, taskId, equipment };
  }

  /**
   * Asks every service whose reports the area accepts, all at once. Of one that fails no rows are there, or only those
   * that were `held` before.
   */
  async getTask(scanned: SchoolArea, held: readonly AreaTaskRow[] = []): Promise<AreaTasks> {
    let codeSupport = scanned.codeSupport ?? '';
    for (const [id, { kind }] of Object.entries(FEATURES)) if (kind) codeSupport = codeSupport.replace(kind, id);
    const area = { ...scanned, codeSupport };
    const ids = codeSupport.split(',').filter(isAreaApp);
    if (!ids.length) return refuse(UNKNOWN);
    const answers = await Promise.all(ids.map((id) => this.openRecords(id, area.id).catch(() => undefined)));
    if (answers.includes(undefined)) this.util.presentLoadFailure(LOST);
    if (!answers.some((rows) => rows)) return { area };
    const list = answers.flatMap((rows, index) => rows ?? held.filter(({ showTypeId }) => showTypeId === ids[index]));
    return { area, list };
  }

  private async openRecords(showTypeId: ChangingApp, areaId: string): Promise<AreaTaskRow[]> {
    const { label = '', open = [] } = featureOf(showTypeId) ?? {};
    const show = { showType: label, showTypeId };
    return (await Promise.all(open.map((question) => this.answerTo(question, areaId, show)))).flat();
  }

  private async answerTo(question: Question, areaId: string, show: Kind): Promise<AreaTaskRow[]> {
    // What is the user's own there is known in the role that the feature belongs to.
    const { data, result } = await this.search(question, this.profile.relationAs(roleOf(show.showTypeId)));
    // A patrol goes through several areas, and has a name in place of a description.
    const areaOf = (row: { areaId?: string; area?: AreaName | AreaName[] }) =>
      [row.area ?? []].flat().find(({ id }) => (row.areaId ?? id) === areaId);
    const rows = data?.rows.filter((row) => row.areaId === areaId || areaOf(row)) ?? [];
    const reports = result?.records.filter((report) => report.regionId === areaId) ?? [];
    return [
      ...rows.map((row) => {
        const names = { showCreateName: row.creator?.name, showAreaName: areaOf(row)?.name };
        return { description: row.name, ...row, ...show, ...names };
      }),
      ...reports.map((row) => ({ ...row, ...show, showCreateName: row.updateBy, showAreaName: row.regionName })),
    ];
  }

  /** Sent beside the request layer: whatever one of the searches answers, it must not sign the user out. */
  private async search(question: Question, relation: Relation | null): Promise<SearchReply> {
    const { Api, Server } = this.setting;
    const member = pathSegment(relation?.domainUserId ?? '');
    const address = this.http.appendDomainToken(question.url.replace(':member', member), relation);
    const signal = AbortSignal.timeout(TIME_OUT);
    const response = await ('module' in question
      ? fetch(Api[question.module] + address, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(question.args),
          signal,
        })
      : fetch(Server.velmar_url + address, { headers: { token: this.profile.busToken() ?? '' }, signal }));
    if (!response.ok) throw new Error(`search answered ${response.status}`);
    return response.json();
  }

  private async ask<T>(request: Promise<Reply<T>>, empty = UNKNOWN): Promise<NonNullable<T>> {
    const reply = await request;
    // Without a connection nobody knows what the code stands for.
    if (!reply.ok) return refuse(reply.refused ? UNKNOWN : reply.message);
    return reply.data ?? refuse(empty);
  }
}
