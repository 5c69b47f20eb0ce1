import { Injectable, Injector, effect, inject } from '@angular/core';
import { BADGE } from '../device/badge';
import { PUSH, type PushEvent } from '../device/push';
import { closeDialogs } from '../dialogs/dialogs';
import { UtilService } from '../dialogs/util.service';
import { NavService } from '../navigation/nav.service';
import { ProfileService, type Relation } from '../profile.service';
import { SettingService } from '../setting.service';
import type { PageCall } from './features';

interface PushPayload {
  /** "APP" for a record of a feature, anything else for a notice. */
  dataType: string;
  appBundleId: string;
  /** -1 opens `NotificationPage` instead of a record. */
  recordId: string | number;
  domain: string;
}

const ARRIVAL_KINDS = [
  'message',
  'notification',
  'notificationReceived',
  'notificationClickedWithNoAction',
  'notificationReceivedInApp',
];

/**
 * Connects the app to the push service. A push about a record updates the to-do count of its feature. A tap on a
 * notification opens the record or notice.
 */
@Injectable({ providedIn: 'root' })
export class PushUtil {
  private readonly injector = inject(Injector);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly client = inject(PUSH);
  private readonly badge = inject(BADGE);
  /** Tapped notifications are handled one after the other. */
  private lastTap = Promise.resolve();

  /** Starts the push service if there is one. Call this only after the user has accepted the privacy policy. */
  async initPush(): Promise<void> {
    try {
      const client = await this.client();
      await client.start(this.setting.pushChannels);
      client.listen((event) => this.receive(event));
    } catch (error) {
      return console.debug('no push service:', error);
    } finally {
      // iOS asks for permission only once. If the badge were set before the push service starts, iOS would ask only
      // about badges and never about notifications. Signed-in users have already been asked, and `TodoCount` sets their
      // badge.
      if (!this.profile.token()) void this.badge().then((badge) => badge.set(0));
    }
    await this.registerPush();
  }

  /** Stores and returns the phone's registration id. Returns false if the push service has none. */
  async registerPush(): Promise<string | false> {
    const registrationId = await (await this.client()).registrationId();
    if (!registrationId) return false;
    this.profile.setPushToken(registrationId);
    return registrationId;
  }

  private receive({ kind, extra }: PushEvent): void {
    const payload = readPayload(extra);
    if (!payload) return;
    if (ARRIVAL_KINDS.includes(kind)) this.prepareMessage(payload);
    else if (kind === 'notificationOpened') {
      this.lastTap = this.lastTap.then(() => this.hanlderMessage(payload)).catch((error) => console.debug(error));
    }
  }

  /** Reloads the to-do count of the feature that the push is about. */
  private prepareMessage({ dataType, appBundleId }: PushPayload): void {
    if (dataType === 'APP' && appBundleId) this.util.eventsPublish('todo:change', appBundleId);
  }

  /** Opens the record or notice of a tapped notification if the user is signed in. */
  private async hanlderMessage(payload: PushPayload): Promise<void> {
    const { token, isActive } = this.profile;
    if (!token() || !(this.nav.find('TabsPage') || isActive())) {
      // Keeps the input of an open sign-in page.
      if (!this.nav.find('LoginVcodePage') && !this.nav.find('LoginPage')) await this.nav.setRoot('LoginVcodePage');
      return;
    }
    // The app may still be starting, or the user may have to accept the agreement first.
    await this.waitUntil(() => !token() || (!!this.nav.find('TabsPage') && !this.nav.find('AgreementPage')));
    if (!token()) return;
    if (payload.dataType === 'APP') await this.navToDetail(payload);
    else await this.open(['NotificationDetailPage', { id: payload.recordId }]);
  }

  /** Opens a record in its school and in the role that works with such records. */
  private async navToDetail({ appBundleId, recordId, domain }: PushPayload): Promise<void> {
    const { featureOf, roleOf } = await import('./features');
    const page: PageCall | undefined =
      `${recordId}` === '-1' ? ['NotificationPage', {}] : featureOf(appBundleId)?.detail?.(`${recordId}`);
    const relation = this.profile.relationIn(domain, roleOf(appBundleId));
    if (!page || !(await this.open(page, relation))) this.util.presentToast('暂无该应用');
  }

  /**
   * Opens a page, or reloads it if it is already in front with the same content. `NotificationPage` shows the
   * notifications from all schools, so its relation doesn't matter.
   */
  private async open([name, params]: PageCall, relation?: Relation | null): Promise<boolean> {
    const front = this.nav.front();
    const member = front?.relation?.()?.domainUserId;
    const isSameRelation = !relation || name === 'NotificationPage' || member === relation.domainUserId;
    const hasSameParams = Object.entries(params).every(([key, value]) => `${front?.params[key]}` === `${value}`);
    if (front?.name === name && isSameRelation && hasSameParams) {
      // An open dialog may be about data that the reload changes.
      await closeDialogs();
      front.notificationTaps.update((times) => times + 1);
      return true;
    }
    if (this.nav.has(name)) {
      this.util.dismissLoading();
      await closeDialogs();
    }
    return this.nav.pushNamed(name, params, relation);
  }

  private waitUntil(condition: () => boolean): Promise<void> {
    return new Promise((resolve) => {
      const watch = effect(
        () => {
          if (!condition()) return;
          watch.destroy();
          resolve();
        },
        { injector: this.injector },
      );
    });
  }
}

function readPayload(extra: unknown): PushPayload | undefined {
  try {
    const payload: unknown = typeof extra === 'string' ? JSON.parse(extra) : extra;
    return payload instanceof Object ? (payload as PushPayload) : undefined;
  } catch {
    return undefined;
  }
}
