import { Injectable, Injector, effect, inject } from '@angular/core';
import { BADGE } from '../device/badge';
import { PUSH, type PushEvent } from '../device/push';
import { closeDialogs } from '../dialogs/dialogs';
import { UtilService } from '../dialogs/util.service';
import { NavService } from '../navigation/nav.service';
import { ProfileService, type Relation } from '../profile.service';
import { SettingService } from '../setting.service';
import type { PageCall } from './features';

/** What the server attaches to every push. */
interface PushPayload {
  /** "APP" for a record of a feature, anything else for a notice of the message centre. */
  dataType: string;
  appBundleId: string;
  /** -1 when no record is meant. */
  recordId: string | number;
  domain: string;
}

const ARRIVALS = [
  'message',
  'notification',
  'notificationReceived',
  'notificationClickedWithNoAction',
  'notificationReceivedInApp',
];

/** Connects the app to the push service: an arrival counts the to-dos anew, a tapped notification opens its record. */
@Injectable({ providedIn: 'root' })
export class PushUtil {
  private readonly injector = inject(Injector);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly client = inject(PUSH);
  private readonly badge = inject(BADGE);
  /** Tapped notifications are dealt with one after the other. */
  private tapped = Promise.resolve();

  /** Starts once a run, after the user's consent. Without a push service the app works as well. */
  async initPush(): Promise<void> {
    try {
      const client = await this.client();
      await client.start(this.setting.pushChannels);
      client.listen((event) => this.receive(event));
    } catch (error) {
      return console.debug('no push service:', error);
    } finally {
      // An iPhone asks about notifications only once, and setting the badge would ask for badges alone.
      // While somebody is signed in, the to-do counters write it.
      if (!this.profile.token()) void this.badge().then((badge) => badge.set(0));
    }
    await this.registerPush();
  }

  /** The phone's registration id, asked for anew each time; false when the service gives none. */
  async registerPush(): Promise<string | false> {
    const registrationId = await (await this.client()).registrationId();
    if (!registrationId) return false;
    this.profile.setPushToken(registrationId);
    return registrationId;
  }

  private receive({ kind, extra }: PushEvent): void {
    const payload = readPayload(extra);
    if (!payload) return;
    if (ARRIVALS.includes(kind)) this.prepareMessage(payload);
    else if (kind === 'notificationOpened') {
      this.tapped = this.tapped.then(() => this.hanlderMessage(payload)).catch((error) => console.debug(error));
    }
  }

  private prepareMessage({ dataType, appBundleId }: PushPayload): void {
    if (dataType === 'APP' && appBundleId) this.util.eventsPublish('todo:change', appBundleId);
  }

  private async hanlderMessage(payload: PushPayload): Promise<void> {
    const { token, isActive } = this.profile;
    if (!token() || !(this.nav.find('TabsPage') || isActive())) {
      // Whoever is signing in already is left to it.
      if (!this.nav.find('LoginVcodePage') && !this.nav.find('LoginPage')) await this.nav.setRoot('LoginVcodePage');
      return;
    }
    // One that started the app is there before the tabs are, and the privacy policy comes before everything.
    await this.until(() => !token() || (!!this.nav.find('TabsPage') && !this.nav.find('AgreementPage')));
    if (!token()) return;
    if (payload.dataType === 'APP') await this.navToDetail(payload);
    else await this.open(['NotificationDetailPage', { id: payload.recordId }]);
  }

  /** A record opens in its own school and role. The tabs stay in the school; the pages above them keep theirs. */
  private async navToDetail({ appBundleId, recordId, domain }: PushPayload): Promise<void> {
    const { featureOf, roleOf } = await import('./features');
    const page: PageCall | undefined =
      `${recordId}` === '-1' ? ['NotificationPage', {}] : featureOf(appBundleId)?.detail?.(`${recordId}`);
    const relation = this.profile.relationIn(domain, roleOf(appBundleId));
    if (!page || !(await this.open(page, relation))) this.util.presentToast('暂无该应用');
  }

  /** What is in front already isn't opened again, but shows what is new. The list of notices is that of all schools. */
  private async open([name, params]: PageCall, relation?: Relation | null): Promise<boolean> {
    const front = this.nav.front();
    const member = front?.relation?.()?.domainUserId;
    const isThere = !relation || name === 'NotificationPage' || member === relation.domainUserId;
    const isShown = Object.entries(params).every(([key, value]) => `${front?.params[key]}` === `${value}`);
    if (front?.name === name && isThere && isShown) {
      // What was asked about the record may be about to change.
      await closeDialogs();
      front.asked.update((times) => times + 1);
      return true;
    }
    if (this.nav.has(name)) {
      this.util.dismissLoading();
      await closeDialogs();
    }
    return this.nav.pushNamed(name, params, relation);
  }

  private until(condition: () => boolean): Promise<void> {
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

/** The extra data is a record on iOS and its JSON text elsewhere. */
function readPayload(extra: unknown): PushPayload | undefined {
  try {
    const payload: unknown = typeof extra === 'string' ? JSON.parse(extra) : extra;
    return payload instanceof Object ? (payload as PushPayload) : undefined;
  } catch {
    return undefined;
  }
}
