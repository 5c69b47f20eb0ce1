import { Injectable, inject } from '@angular/core';
import { AccountService } from '../account/account.service';
import { UtilService } from '../dialogs/util.service';
import { FEATURES, featureOf, isAreaApp, roleOf, type FeatureRequest } from '../features/features';
import { ProfileService, type Relation } from '../profile.service';
import { ApiService, CONNECTION_LOST, type PagedRows, type PageResult, type Reply } from '../requests/api.service';
import { HttpService } from '../requests/http.service';
import type { RecordApp } from '../requests/record-changes';
import { EquipmentService, type DeviceItem } from '../school/equipment.service';
import type { SchoolArea } from '../school/school-area';
import { SettingService } from '../setting.service';
import { withoutNulls } from '../texts/nulls';
import { pathSegment, sameId } from '../texts/texts';

/** The content of a code, as the platform returns it. */
export interface QrcodeInfo {
  /**
   * "area", "equipment", "report" (a place where police officers scan the code to record their arrival) or "bind" (a
   * person to bind to an account).
   */
  scene: string;
  domain: string;
  params: { id: string; name?: string; type?: string; userId?: string; userName?: string };
}

/** An open record of an area. `QrcodeService` adds the `show…` fields for lists with records of several apps. */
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
  showTypeId: RecordApp;
  showCreateName?: string;
  showAreaName?: string;
}

/**
 * An area with its open records. In `area.codeSupport`, app ids such as "danger" replace the service's own names, such
 * as "DANGER". `list` is missing if all searches have failed.
 */
export interface AreaTasks {
  area: SchoolArea;
  list?: AreaTaskRow[];
}

export interface ScannedDevice {
  id: string;
  equipment: DeviceItem;
  /** The id of the open repair, or "". */
  taskId: string;
}

type ShowFields = Pick<AreaTaskRow, 'showType' | 'showTypeId'>;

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

export const UNSUPPORTED_CODE = '不支持扫此类型二维码';
const TIMEOUT_MS = 60_000;

class UnusableCode extends Error {
  constructor(
    reason: string,
    readonly shownAs: 'alert' | 'toast',
  ) {
    super(reason);
  }
}

export function refuse(reason: string, shownAs: 'alert' | 'toast' = 'alert'): never {
  throw new UnusableCode(reason, shownAs);
}

/** Reads scanned codes, and loads the area or the device that a code stands for. */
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
   * Loads the area or the device of a code, and selects its school. `checkTask` also loads the open records of an area.
   * Returns false if the code can't be used or the user closes the cover.
   */
  checkQrcode(text: string, checkTask: true): Promise<AreaTasks | ScannedDevice | false>;
  checkQrcode(text: string, checkTask?: false): Promise<SchoolArea | ScannedDevice | false>;
  async checkQrcode(text: string, checkTask = false): Promise<SchoolArea | AreaTasks | ScannedDevice | false> {
    return (await this.lookUp((selectSchool) => this.resolve(text, checkTask, selectSchool))) ?? false;
  }

  /**
   * Shows a cover while `find` loads the area or device of a code and selects its school. If the code can't be used,
   * tells the user. If the user closes the cover, selects the previous school again. Returns undefined in both cases.
   */
  async lookUp<T>(find: (selectSchool: (domain: string) => void) => Promise<T>): Promise<T | undefined> {
    const previous = this.profile.currentRet();
    let selected = previous;
    const selectSchool = (domain: string) => {
      void this.profile.changeDomain(domain);
      selected = this.profile.currentRet();
    };
    const uncover = this.util.presentLoading('');
    const found = await find(selectSchool).catch((error) => {
      if (error instanceof UnusableCode) return error;
      console.debug(error);
      return new UnusableCode(UNSUPPORTED_CODE, 'alert');
    });
    if (!uncover()) {
      if (selected === this.profile.currentRet()) this.profile.switchRelation(previous);
    } else if (!(found instanceof UnusableCode)) return found;
    else if (found.shownAs === 'alert') this.util.presentAlert(found.message);
    else this.util.presentToast(found.message);
    return undefined;
  }

  /** Refuses codes of schools that the user doesn't belong to. */
  async read(text: string): Promise<QrcodeInfo> {
    const code = await this.dataOf(this.api.platform<QrcodeInfo>('/v1/profile/qrscan', { url: text }));
    return (await this.account.belongsTo(code.domain)) ? code : refuse(UNSUPPORTED_CODE);
  }

  private async resolve(
    text: string,
    checkTask: boolean,
    selectSchool: (domain: string) => void,
  ): Promise<SchoolArea | AreaTasks | ScannedDevice> {
    const { scene, domain, params } = await this.read(text);
    if (scene !== 'area' && scene !== 'equipment') return refuse(`${UNSUPPORTED_CODE}，再试试吧`);
    selectSchool(domain);
    if (scene === 'equipment') return this.getEquipmentDetail(params.id);
    const area = await this.getSupport(params.id);
    return checkTask ? this.getTask(area) : area;
  }

  /** Loads an area with its `codeSupport`. */
  private async getSupport(id: string): Promise<SchoolArea> {
    const path = `/v1/area/${pathSegment(id)}/readByIdentity`;
    const area = await this.dataOf(this.api.module<SchoolArea>('danger_url', path), '二维码解析失败');
    if (area.enabled === false) return refuse('该区域已禁用');
    return area;
  }

  private async getEquipmentDetail(id: string): Promise<ScannedDevice> {
    const equipment = await this.dataOf(this.devices.unit(id));
    const taskId = await this.dataOf(this.devices.openRepair(equipment.id));
    return { id, taskId, equipment };
  }

  /**
   * Loads the open records of an area for all apps in its `codeSupport`. If the search for an app's records
   * fails, keeps the app's `previous` records. If all searches fail, `list` is missing.
   */
  async getTask(scanned: SchoolArea, previous: readonly AreaTaskRow[] = []): Promise<AreaTasks> {
    let codeSupport = scanned.codeSupport ?? '';
    for (const [id, { kind }] of Object.entries(FEATURES)) if (kind) codeSupport = codeSupport.replace(kind, id);
    const area = { ...scanned, codeSupport };
    const ids = codeSupport.split(',').filter(isAreaApp);
    if (!ids.length) return refuse(UNSUPPORTED_CODE);
    const answers = await Promise.all(ids.map((id) => this.openRecords(id, area.id).catch(() => undefined)));
    if (answers.includes(undefined)) this.util.presentLoadFailure(CONNECTION_LOST);
    if (!answers.some((rows) => rows)) return { area };
    const list = answers.flatMap(
      (rows, index) => rows ?? previous.filter(({ showTypeId }) => showTypeId === ids[index]),
    );
    return { area, list };
  }

  private async openRecords(showTypeId: RecordApp, areaId: string): Promise<AreaTaskRow[]> {
    const { label = '', openRecordRequests = [] } = featureOf(showTypeId) ?? {};
    const show = { showType: label, showTypeId };
    return (await Promise.all(openRecordRequests.map((request) => this.loadRecords(request, areaId, show)))).flat();
  }

  private async loadRecords(request: FeatureRequest, areaId: string, show: ShowFields): Promise<AreaTaskRow[]> {
    // A user is a different member in each role, and some services return only the member's own records.
    const { data, result } = await this.search(request, this.profile.relationAs(roleOf(show.showTypeId)));
    // A patrol has several areas.
    const areaOf = (row: { areaId?: string; area?: AreaName | AreaName[] }) =>
      [row.area ?? []].flat().find(({ id }) => sameId(row.areaId ?? id, areaId));
    const rows = (data?.rows || []).filter((row) => sameId(row.areaId, areaId) || areaOf(row));
    const reports = (result?.records || []).filter(({ regionId }) => sameId(regionId, areaId));
    return [
      ...rows.map((row) => {
        const names = { showCreateName: row.creator?.name, showAreaName: areaOf(row)?.name };
        // A patrol has a name instead of a description.
        return { description: row.name, ...row, ...show, ...names };
      }),
      ...reports.map((row) => ({ ...row, ...show, showCreateName: row.updateBy, showAreaName: row.regionName })),
    ];
  }

  /** Uses `fetch`, because `HttpService` would sign the user out if a service rejects the token. */
  private async search(request: FeatureRequest, relation: Relation | null): Promise<SearchReply> {
    const { Api, Server } = this.setting;
    const member = pathSegment(relation?.domainUserId ?? '');
    const address = this.http.appendDomainToken(request.url.replace(':member', member), relation);
    const signal = AbortSignal.timeout(TIMEOUT_MS);
    const response = await ('module' in request
      ? fetch(Api[request.module] + address, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(request.args),
          signal,
        })
      : fetch(Server.velmar_url + address, { headers: { token: this.profile.busToken() ?? '' }, signal }));
    if (!response.ok) throw new Error(`search answered ${response.status}`);
    return withoutNulls(await response.json()) as SearchReply;
  }

  private async dataOf<T>(request: Promise<Reply<T>>, emptyReason = UNSUPPORTED_CODE): Promise<NonNullable<T>> {
    const reply = await request;
    // If the reply was lost, the code may still be valid.
    if (!reply.ok) return refuse(reply.refused ? UNSUPPORTED_CODE : reply.message);
    return reply.data ?? refuse(emptyReason);
  }
}
