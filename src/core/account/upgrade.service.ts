import { Injectable, inject } from '@angular/core';
import { INSTALLER } from '../device/installer';
import { OTHER_APPS } from '../device/other-apps';
import { PERMISSIONS } from '../device/permissions';
import { PHONE_APP } from '../device/phone-app';
import { LASTING } from '../dialogs/dialogs';
import { UtilService } from '../dialogs/util.service';
import { NavService } from '../navigation/nav.service';
import { ProfileService } from '../profile.service';
import { ApiService } from '../requests/api.service';
import { HttpService } from '../requests/http.service';
import { SettingService, type HelpLink } from '../setting.service';
import { withQuery } from '../texts/texts';

interface AppRelease {
  version: string | number;
  required?: boolean;
  /** Address of the package on Android, and of a store page on iOS. */
  downloadUrl: string;
}

/** Keeps the app, its help pages and the user's consent up to date. */
@Injectable({ providedIn: 'root' })
export class UpgradeService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly phoneApp = inject(PHONE_APP);
  private readonly installer = inject(INSTALLER);
  private readonly otherApps = inject(OTHER_APPS);
  private readonly permissions = inject(PERMISSIONS);

  private isDownloadding = false;
  /** The open offer of an update. `askedByUser` is false after a check at the app's start. */
  private openOffer?: { askedByUser: boolean };
  private progress?: HTMLIonAlertElement;

  /** Loads the addresses of the help pages, which replace the default ones in `SettingService`. */
  checkSystem(): void {
    this.http.authz<Record<string, HelpLink>>(
      '/v1/helppage',
      {},
      {
        success: ({ status, data }) => {
          if (status === 0 && data instanceof Object && !Array.isArray(data)) this.setting.resApi.set(data);
        },
      },
    );
  }

  /**
   * Shows the agreement until the user accepts it. `refresh` is for a changed privacy policy. Returns false if the page
   * can't be opened.
   */
  async agree(refresh: boolean): Promise<boolean> {
    const options = { backdropDismiss: false, cssClass: LASTING };
    return (await this.nav.modal('AgreementPage', { refresh }, options)) === 'agree';
  }

  /** Stores the current version of the privacy policy. With `showMsg`, the user must accept a new version first. */
  async checkAgreeVersion(showMsg = true): Promise<void> {
    const app = await this.phoneApp();
    const known = await app.read('AgreementVersion').catch(() => null);
    const reply = await this.api.open<{ version?: unknown }>('/v1/privacy/policy/version?project=CAMPUS');
    const version = reply.ok ? reply.data?.version : undefined;
    if (version === undefined) return;
    if (showMsg && version !== known && !(await this.agree(true))) return;
    await app.write('AgreementVersion', version).catch((error) => console.debug(error));
  }

  /** Offers a newer release if there is one. If the user asked for the check (`showMsg`), shows other results, too. */
  async checkUpgrade(showMsg = false): Promise<void> {
    const showResult = (text: string) => {
      if (showMsg) this.util.presentToast(text);
    };
    if (this.isDownloadding) return this.showProgress();
    const system = this.util.isIos() ? 'IOS' : 'ANDROID';
    const reply = await this.api.open<AppRelease>(`/v1/distribution/${system}/version/latest`);
    const installed = await this.getCurrentVersion().catch(() => undefined);
    if (!reply.ok || !reply.data || !installed) return showResult('获取更新失败');

    if (!checkVersion(reply.data.version, installed)) return showResult('当前版本为最新版');
    // While an offer is open, another check doesn't open a second one. If either check ran at the app's start, the user
    // must install a required release or leave the app.
    if (this.openOffer) this.openOffer.askedByUser &&= showMsg;
    else void this.offer(reply.data, (this.openOffer = { askedByUser: showMsg }));
  }

  async getCurrentVersion(): Promise<string> {
    const version = await (await this.phoneApp()).version();
    this.profile.setVersion(version);
    return version;
  }

  /**
   * Asks whether to install a release. At the app's start, declining a required release closes the app. On iPhones,
   * apps can't close themselves, so the app asks again.
   */
  private async offer(
    { version, required = false, downloadUrl }: AppRelease,
    offer: { askedByUser: boolean },
  ): Promise<void> {
    const question = {
      header: '升级',
      message: `发现新版本${version},是否立即升级？`,
      cancel: required ? '退出' : '取消',
      backdropDismiss: !required,
      cssClass: LASTING,
    };
    let agreed = await this.util.ask(question);
    // `checkUpgrade` can set `askedByUser` to false while the question is open.
    while (!agreed && required && !offer.askedByUser) {
      (await this.phoneApp()).exit();
      agreed = await this.util.ask(question);
    }
    this.openOffer = undefined;
    if (agreed) await this.downloadApp({ packagePath: downloadUrl });
  }

  private async downloadApp({ packagePath }: { packagePath: string }): Promise<void> {
    if (this.util.isIos()) return void (await (await this.otherApps()).open(packagePath));
    // The plugin for downloads needs this permission up to Android 10.
    const storage = await (await this.permissions()).ask('storage').catch(() => 'denied');
    if (storage !== 'granted') return this.util.presentToast('请允许存储权限才能下载更新');
    const installer = await this.installer();
    if (this.isDownloadding) return;
    this.isDownloadding = true;
    const shown = this.showProgress();
    try {
      const address = this.setting.isProdution ? packagePath.replace(/^http:/i, 'https:') : packagePath;
      await installer.fetch(withQuery(address, `t=${Date.now()}`), (part) => {
        if (this.progress) this.progress.header = progressTitle(part);
      });
    } catch (error) {
      console.debug(error);
      return this.util.presentToast('下载更新包失败');
    } finally {
      this.isDownloadding = false;
      await shown;
      await this.progress?.dismiss();
    }
    if (!(await installer.install())) this.util.presentToast('错误：找不到文件');
  }

  /** Closing the alert doesn't stop the download. */
  private async showProgress(): Promise<void> {
    this.progress = await this.util.alert({
      header: progressTitle(0),
      backdropDismiss: false,
      cssClass: LASTING,
      buttons: ['后台下载'],
    });
  }
}

const progressTitle = (part: number) => `下载进度：${Math.floor(part * 100)}%`;

/** Whether release `sources` is newer than version `dests`. "1.2" counts as "1.2.0". */
export function checkVersion(sources: string | number, dests: string | number): boolean {
  const [release, installed] = [sources, dests].map((version) =>
    `${version}`.split('.').map((part) => parseInt(part, 10)),
  );
  for (let i = 0; i < Math.max(release!.length, installed!.length); i++) {
    const a = release![i] ?? 0;
    const b = installed![i] ?? 0;
    if (a !== b) return a > b;
  }
  return false;
}
