import { Injectable, Injector, effect, inject } from '@angular/core';
import { BADGE } from './device/badge';
import { PUSH, type PushEvent } from './device/push';
import { closeDialogs } from './dialogs';
import type { PageCall } from './features';
import { NavService } from './nav.service';
import { ProfileService } from './profile.service';
import { SettingService } from './setting.service';
import { UtilService } from './util.service';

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

  /** Starts once a run, after the user's consent. Without a push service the app works as well. */
  async initPush(): Promise<void> {
    // While somebody is signed in, the to-do counters write it.
    if (!this.profile.token()) void this.badge().then((badge) => badge.set(0));
    try {
      const client = await this.client();
      await client.start(this.setting.pushChannels);
      client.listen((event) => this.receive(event));
      await this.registerPush();
    } catch (error) {
      console.debug('no push service:', error);
    }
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
    else if (kind === 'notificationOpened') void this.hanlderMessage(payload);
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
    // One that started the app is there before the tabs are.
    await this.until(() => !!this.nav.find('TabsPage'));
    if (payload.dataType === 'APP') await this.navToDetail(payload);
    else await this.open('NotificationDetailPage', { id: payload.recordId });
  }

  /**
   * Opens a record in its own school. The tabs stay there; a page above them, a half-written report maybe, goes on in
   * the school that it was opened in.
   */
  private async navToDetail({ appBundleId, recordId, domain }: PushPayload): Promise<void> {
    const relation = this.profile.currentRet();
    const front = this.nav.front();
    const covered = [...this.nav.pages().slice(1), ...(front?.place === 'modal' ? [front] : [])];
    await this.profile.changeDomain(domain);
    const { featureOf } = await import('./features');
    const page: PageCall | undefined =
      `${recordId}` === '-1' ? ['NotificationPage', {}] : featureOf(appBundleId)?.detail?.(`${recordId}`);
    if (page) await this.open(...page);
    if (relation === this.profile.currentRet()) return;
    await this.until(() => covered.some((page) => page === this.nav.front()));
    this.profile.setCurrentRet(relation);
  }

  /** Unless the very same record is in front already; a list without parameters shows none in particular. */
  private async open(...[name, params]: PageCall): Promise<void> {
    const front = this.nav.front();
    const wanted = Object.entries(params);
    const shown = front?.name === name && wanted.every(([key, value]) => `${front.params[key]}` === `${value}`);
    if (shown && wanted.length) return;
    await closeDialogs();
    if (!(await this.nav.pushNamed(name, params))) this.util.presentToast('抱歉：该应用暂时维护中');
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
