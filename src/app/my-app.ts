/*
 * Shows the page stack, the blocking cover and the toast, and starts the app. After the first
 * render, the stack is handed to `NavService`, then the stored tokens and the first-run flag
 * decide the first page. Back key handling follows once that page is set, and consent, pushes,
 * updates and the page animation come slightly later. Failed reads from the phone's storage fall
 * back to defaults, so they don't stop the start.
 */
import {
  ChangeDetectionStrategy,
  Component,
  CUSTOM_ELEMENTS_SCHEMA,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  viewChild,
} from '@angular/core';
import { defineCustomElement as defineNav } from '@ionic/core/components/ion-nav.js';
import { browserDevice } from '../core/device/browser-device';
import { onPhone } from '../core/device/device';
import { PHONE_APP } from '../core/device/phone-app';
import { UtilService } from '../core/dialogs/util.service';
import { NavService } from '../core/navigation/nav.service';
import { ProfileService } from '../core/profile.service';
import { BackButtonService } from './back-button.service';
import { PAGES } from './pages';
// Nearly every page needs these modules, so they belong in the initial bundle, not in many small files.
import '../core/requests/action';
import '../core/requests/api.service';
import '../core/navigation/load-ahead';

defineNav();

@Component({
  selector: 'my-app',
  changeDetection: ChangeDetectionStrategy.OnPush,
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-app>
      <ion-nav #stack />
    </ion-app>
    @if (util.cover(); as cover) {
      <div class="cover" role="alert" aria-busy="true">
        <div class="box">
          <div class="spinner"></div>
          {{ cover.text }}
        </div>
      </div>
    }
    <div class="toast" role="status" [class.shown]="util.toast()">{{ util.toast() }}</div>
  `,
  styleUrl: './my-app.css',
  host: { '(window:resize)': 'keepFieldInSight()' },
})
export class MyApp {
  protected readonly util = inject(UtilService);
  /**
   * Available only once the view has rendered, which is why the constructor waits before it
   * attaches the stack.
   */
  private readonly stack = viewChild.required<ElementRef<HTMLIonNavElement>>('stack');
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly backButton = inject(BackButtonService);
  private readonly phoneApp = inject(PHONE_APP);
  private readonly injector = inject(Injector);
  /**
   * The height at the last resize, to tell shrinking from growing.
   */
  private windowHeight = innerHeight;

  constructor() {
    afterNextRender(() => {
      this.nav.attach(this.stack().nativeElement, PAGES);
      void this.start();
    });
    // Off the phone, these hooks let the simulated device open a page by name and see which page
    // is in front.
    if (!onPhone) {
      browserDevice.open = (name, params) => this.nav.pushNamed(name, params);
      browserDevice.front = () => ({ name: this.nav.front()?.name, params: this.nav.front()?.params });
      Object.assign(window, { browserDevice });
    }
  }

  /** Keeps the focused field visible when the keyboard makes the window smaller. */
  protected keepFieldInSight(): void {
    const field = document.activeElement;
    // A change from 844 to 500 scrolls the field into view, while one from 500 to 844 just records
    // the new height.
    if (innerHeight < this.windowHeight && field?.matches('input, textarea'))
      field.scrollIntoView({ block: 'nearest' });
    this.windowHeight = innerHeight;
  }

  private async start(): Promise<void> {
    const app = await this.phoneApp();
    // If the tokens can't be read, the user must sign in. If `firstIn` can't be read, the welcome slides are skipped.
    const [tokens, hasRunBefore] = await Promise.all([
      app.readTokens().catch(() => ({ token: null, busToken: null })),
      app.read('firstIn').catch(() => true),
    ]);
    // Must come before `token()` is read below, because the profile gets the stored tokens here.
    this.profile.useTokenSafe({ write: (key, value) => app.writeToken(key, value) }, tokens);
    // After a failed read `hasRunBefore` is true, so nothing is written then. A failed write is
    // only logged, and the start goes on.
    if (!hasRunBefore) void app.write('firstIn', true).catch((error) => console.debug(error));

    const signedIn = this.profile.token() && this.profile.isActive();
    // The first run wins over the sign-in state: welcome slides first, then the tabs for an
    // active, signed-in user, otherwise the login page.
    await this.nav.setRoot(!hasRunBefore ? 'WelcomePage' : signedIn ? 'TabsPage' : 'LoginVcodePage');
    app.ready();
    void this.backButton.listen();
    // Loads more code a little later, so that the first page reacts to taps sooner.
    setTimeout(() => {
      // Neither call is awaited, so an open consent question doesn't hold up the transition.
      void this.askForConsent();
      void this.prepareTransition();
    }, 50);
  }

  private async prepareTransition(): Promise<void> {
    const { pageTransition } = await import('./page-transition');
    // Pages opened before this assignment use Ionic's default animation.
    this.stack().nativeElement.animation = pageTransition;
  }

  /** Asks for the user's consent if necessary, and then sets up pushes and updates. */
  private async askForConsent(): Promise<void> {
    // Loaded on demand to keep this code out of the initial bundle.
    const [{ UpgradeService }, { PushUtil }, app] = await Promise.all([
      import('../core/account/upgrade.service'),
      import('../core/features/push.util'),
      this.phoneApp(),
    ]);
    const upgrade = this.injector.get(UpgradeService);
    upgrade.checkSystem();
    // A failed read counts as no consent, so the user is asked again rather than skipped.
    const agreed = !!(await app.read('firstAgreement').catch(() => false));
    if (!agreed) {
      // Without consent, neither pushes nor the update checks below start. Nothing is stored
      // either, so the question returns at the next start.
      if (!(await upgrade.agree(false))) return;
      void app.write('firstAgreement', true).catch((error) => console.debug(error));
    }
    void this.injector.get(PushUtil).initPush();
    void upgrade.checkUpgrade();
    // `agreed` is the answer stored before this start, so it is still false if the user has agreed
    // just now.
    void upgrade.checkAgreeVersion(agreed);
  }
}
