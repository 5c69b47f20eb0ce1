import { Injectable } from '@angular/core';
import deployment from '../../deployment.json';
import type { LocalDatabase } from './local-database';

/** A help page that the in-app browser can open. */
export interface HelpLink {
  bundleId: string;
  title: string;
  link: string;
}

/** Who answers to the users. */
export interface Support {
  phone: string;
  mail: string;
  /** The line at the foot of the support page. */
  operator: string;
}

/** Names the app to the phone makers' own push services. */
export interface PushChannels {
  xiaomiId: string;
  xiaomiKey: string;
  oppoKey: string;
  oppoSecret: string;
}

const { isProdution } = deployment;
const stage = isProdution ? 'production' : 'test';
const gatewayUrl = deployment.gatewayUrl[stage];
const businessUrl = deployment.businessUrl[stage];

const media = deployment as { alarmUrl: string; obsHost?: string; previewUrl?: string };

/** Part of the hosts of the one storage that takes no pictures out of clips. */
export const obsHost = media.obsHost ?? 'myhuaweicloud';

const helpPage = (bundleId: string, title: string): HelpLink => ({
  bundleId,
  title,
  link: `${deployment.staticUrl}/${bundleId}/index.html`,
});

/** The one settings object. Addresses, credentials and keys come from the deployment file. */
@Injectable({ providedIn: 'root' })
export class SettingService {
  readonly isProdution: boolean = isProdution;
  readonly gatewayUrl = gatewayUrl;
  readonly businessUrl = businessUrl;

  readonly Server = {
    url: `${gatewayUrl}/platform-app/public`,
    velmar_url: `${businessUrl}/campus-api`,
  };

  readonly Authz = {
    url: `${gatewayUrl}/platform-app/public/open`,
    velmar_url: businessUrl,
    client_id: 'platform-app',
    secret: deployment.clientSecret,
    auth_key: deployment.authKey,
    pass_key: deployment.passKey,
  };

  /** Opens the enciphered upload configuration. */
  readonly upload_key = deployment.uploadKey;

  readonly Api = {
    emergency_url: `${businessUrl}/emergency-api`,
    attendance_url: `${businessUrl}/attendance-api`,
    visitor_url: `${businessUrl}/visitor-api`,
    sigin_url: deployment.siginUrl,
    pinspection_url: `${deployment.pinspectionUrl}/pinspection-api`,
    danger_url: `${businessUrl}/trouble-app/public`,
    patrol_url: `${businessUrl}/patrol-app/public`,
    equipment_url: `${businessUrl}/equipment-app/public`,
    dispute_url: `${businessUrl}/dispute-app/public`,
    water_url: `${businessUrl}/security-ledger-app/public`,
    tps_url: `${businessUrl}/tps-api`,
    equipment_public: `${businessUrl}/equipment-app/public/open`,
  };

  readonly Upload = { url: `${businessUrl}/tps-api/v1/oss/upload` };

  /** Shared and writable: the broadcast console puts the school's own server here. */
  readonly Broadcast = { ...deployment.broadcast };

  readonly alarmUrl = deployment.alarmUrl;

  /** Shows office documents and the like as web pages. A deployment may do without. */
  readonly previewUrl = media.previewUrl;

  /** A deployment may do without a support desk. */
  readonly support = (deployment as { alarmUrl: string; support?: Support }).support;

  /** A deployment may do without them: its phones then have only the push service's own connection. */
  readonly pushChannels = (deployment as { alarmUrl: string; pushChannels?: PushChannels }).pushChannels;

  /** The app as WeChat knows it, and the picture beside a page that is shared there. */
  readonly wechat = { url: '', appId: '', appSecret: '', thumb: '', ...(deployment as { wechat?: object }).wechat };

  /** Replaced at start by the pages that the platform names. */
  resApi: Record<string, HelpLink> = Object.fromEntries(
    [
      helpPage('aboutUs', '关于我们'),
      helpPage('agreement', '用户协议'),
      helpPage('introduction', 'Quillon介绍'),
      helpPage('privacy', '隐私政策'),
    ].map((page) => [page.bundleId, page]),
  );

  private opening?: Promise<LocalDatabase>;

  /** The phone's own tables. They can't be had while another window of the browser holds them; ask again later. */
  get database(): Promise<LocalDatabase> {
    this.opening ??= import('./local-database').then((m) => m.openLocalDatabase());
    this.opening.catch(() => (this.opening = undefined));
    return this.opening;
  }
}

export type ApiKey = keyof SettingService['Api'];
