/*
 * Reads the groups of cameras and finds the address of a camera's video. Depending on the camera,
 * `liveVideo` asks the service or uses the address already in the record.
 */
import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../../core/requests/api.service';

export interface Camera {
  name?: string;
  /** 1 if the service returns the video's address for `monitorPoint`. Otherwise, use `htpurl`. */
  accessPlatform?: number | string;
  htpurl?: string;
  monitorPoint?: string;
  transmode?: string;
}

export interface CameraGroup {
  name?: string;
  children?: Camera[];
}

@Injectable({ providedIn: 'any' })
export class CameraService {
  private readonly api = inject(ApiService);

  groups(): Promise<Reply<CameraGroup[]>> {
    return listOf(this.api.businessGet('/v1/appapi/monitor/monitorvideo/getTree'));
  }

  async liveVideo({
    accessPlatform,
    htpurl,
    monitorPoint = '',
    transmode = '',
  }: Camera): Promise<Reply<{ url?: string }>> {
    // The text form makes 1 and '1' equal. A missing value becomes 'undefined' and so uses
    // `htpurl`, which may be missing as well.
    if (`${accessPlatform}` !== '1') return { ok: true, data: { url: htpurl } };
    const url = '/v1/appapi/monitor/monitorvideo/getPlayUrl';
    const reply = await this.api.businessGet<string>(url, { monitorPoint, transmode });
    return reply.ok ? { ok: true, data: { url: reply.data } } : reply;
  }
}
