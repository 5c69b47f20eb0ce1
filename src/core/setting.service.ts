import { Injectable, signal } from '@angular/core';
import { deployment } from './deployment';
import type { LocalDatabase } from './local-database';

/** A help page that the in-app browser can open. */
export interface HelpLink {
  bundleId: string;
  title: string;
  link: string;
}

const { isProdution } = deployment;
const stage = isProdution ? 'production' : 'test';
const gatewayUrl = deployment.gatewayUrl[stage];
const businessUrl = deployment.businessUrl[stage];

const helpPage = (bundleId: string, title: string): HelpLink => ({
  bundleId,
  title,
  link: `${deployment.staticUrl}/${bundleId}/index.html`,
});

/** Addresses, credentials and keys, most of them from the deployment file. */
@Injectable({ providedIn: 'root' })
export class SettingService {
  readonly isProdution = isProdution;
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

  /** Decrypts the upload configuration. */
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

  readonly alarmUrl = deployment.alarmUrl;
  readonly alarmCode = deployment.alarmCode;

  readonly support = deployment.support;
  readonly pushChannels = deployment.pushChannels;
  readonly wechat = deployment.wechat ?? { url: '', appId: '', appSecret: '', thumb: '' };

  /** The help pages. `UpgradeService` replaces these defaults at the app's start. */
  readonly resApi = signal<Record<string, HelpLink>>(
    Object.fromEntries(
      [
        helpPage('aboutUs', '关于我们'),
        helpPage('agreement', '用户协议'),
        helpPage('introduction', 'Quillon介绍'),
        helpPage('privacy', '隐私政策'),
      ].map((page) => [page.bundleId, page]),
    ),
  );

  /** Returns the address that shows a document as a web page, or "" if there is no preview service. */
  previewOf(url: string): string {
    const { previewUrl = '' } = deployment;
    return previewUrl && `${previewUrl}/onlinePreview?url=${encodeURIComponent(url)}&officePreviewType=pdf`;
  }

  private opening?: Promise<LocalDatabase>;

  /** The local database. Opening it fails while another browser window uses it. The next access then tries again. */
  get database(): Promise<LocalDatabase> {
    this.opening ??= import('./local-database').then((m) => m.openLocalDatabase());
    this.opening.catch(() => (this.opening = undefined));
    return this.opening;
  }
}

export type ApiKey = keyof SettingService['Api'];
