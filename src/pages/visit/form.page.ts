/*
 * One form for two tasks: a visitor books a visit with a host, or a member of staff invites a
 * visitor. When booking, the phone number in `draft` feeds `hostPhone`, which makes `host` look up
 * the person, and the check of the phone field then relies on that result. `submit` checks the
 * fields, sends the order through the service and passes the answer to `openNext`, which picks the
 * next page. Invitations skip the host lookup and take the host's data from the profile.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import { line } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { valiMobile } from '../../core/texts/texts';
import { VisitService, type VisitOrder } from './visit.service';
import { visitorFields } from './visitor-fields';

@Component({
  selector: 'app-visit-form-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldForm, IonContent, IonFooter, LoadStateComponent, PageHeader],
  template: `
    <ion-header [heading]="invites() ? '新建邀请' : '来访预约'" />
    <ion-content>
      @if (invites()) {
        <section class="card">
          <h2 class="block">邀请人</h2>
          <div class="block">
            <strong>{{ inviter.interviewee }}</strong>　{{ inviter.intervieweeMobile }}
            <p class="soft small">{{ school }}</p>
          </div>
        </section>
      } @else {
        <app-field-form heading="请输入被访人手机号（账号）" [fields]="[phone]" [draft]="draft" />
        @if (hostPhone()) {
          <section class="card padded" aria-live="polite">
            @if (host.data(); as found) {
              @if (found.name) {
                <strong>{{ found.name }}</strong>
                <p class="soft small">{{ school }}</p>
              } @else {
                <p class="wrong">被访人手机号码不正确</p>
              }
            } @else {
              <app-load-state [of]="host" />
            }
          </section>
        }
      }
      <app-field-form [heading]="invites() ? '访客信息' : '您的信息'" [fields]="visitor()" [draft]="draft" />
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="submit.busy()" (click)="submit.run()">
        {{ invites() ? '确定邀请' : '提交' }}
      </button>
    </ion-footer>
  `,
  styles: `
    app-load-state {
      padding: 0;
    }
    .wrong {
      color: var(--red);
    }
  `,
})
export class VisitFormPage {
  readonly page = inject<Page<void>>(Page);
  readonly invites = input(false);
  /** An expired order whose data fills the form. */
  readonly obj = input<VisitOrder>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(VisitService);
  private readonly util = inject(UtilService);

  /**
   * Read once at creation, so the school and the inviter do not follow a later change of the
   * profile. It can be undefined, hence the optional chaining below.
   */
  private readonly member = this.profile.currentRet();
  protected readonly school = this.member?.domainInfo.name;
  protected readonly inviter = {
    interviewee: this.member?.name,
    intervieweeMobile: this.profile.user()?.phone,
  };

  protected readonly phone = line('intervieweeMobile', '手机号', '请输入被访者手机号码', '请输入被访人手机号', {
    keys: 'tel',
    max: 11,
    // Must not run while the fields are being initialised, because `host` is assigned further
    // down. An empty text means that the number is fine. A valid number still fails if the search
    // found nobody or did not succeed, and in the latter case the message of the search is shown.
    wrong: (phone) => {
      if (!valiMobile(phone)) return '被访人手机号有误，请重新输入';
      return this.host.data()?.name ? '' : this.host.message() || '请输入正确的被访人手机号';
    },
  });
  /**
   * Computed, because the inputs are not set yet when the class fields are initialised.
   */
  protected readonly visitor = computed(() => visitorFields(this.invites() ? 'guest' : 'own'));
  protected readonly draft = new Draft(() => ({ record: this.obj() }));

  /** Undefined for invitations and until the number is valid. */
  protected readonly hostPhone = computed(() => {
    // The empty text keeps invitations from ever searching for a host.
    const phone = this.invites() ? '' : this.draft.of(this.phone)();
    return valiMobile(phone) ? phone : undefined;
  });
  /** The member of staff with the entered phone number. If there is none, `name` is missing. */
  protected readonly host = loaded(this.hostPhone, async (phone): Promise<Reply<{ name?: string }>> => {
    // Answers with an empty record without a request. `host.data()` is then set for invitations
    // too, so `submit` does not start a search for them.
    if (!phone) return { ok: true, data: {} };
    const reply = await this.service.hostOf(phone);
    // A refusal and an empty answer both become `{}`, which the template reports as a wrong
    // number. Other failures pass through unchanged, so that `data()` gets no record and the load
    // state is shown instead.
    return reply.ok || reply.refused ? { ok: true, data: (reply.ok && reply.data) || {} } : reply;
  });

  protected readonly submit = action(
    async () => {
      // Searches for the host again if the first search has failed or is still running.
      if (!this.host.data()) await this.host.reload();
      // Same order as on the screen: first the host's number, then the visitor's fields.
      const fields = [...(this.invites() ? [] : [this.phone]), ...this.visitor()];
      const problem = this.draft.checkInOrder(fields);
      if (problem) return void this.util.ionAlert(problem);
      // The number of companions is entered as text but sent as a number: "2" becomes 2, and an
      // empty text becomes 0.
      const { followNumber, ...entered } = this.draft.body(fields);
      const order = { ...entered, followNumber: Number(followNumber) };
      if (!this.invites()) return this.service.book(order);
      const expired = this.obj();
      // An expired order is renewed through its own call. Only a new invitation gets the inviter's
      // name and number added.
      return expired ? this.service.inviteAgain(expired, order) : this.service.invite({ ...this.inviter, ...order });
    },
    {
      cover: '提交中',
      changes: 'accessStaf',
      done: (order) => this.openNext(order),
      failed: ({ refused, message }) => {
        if (refused) this.util.ionAlert(message);
        else this.util.presentToast(message);
      },
    },
  );

  constructor() {
    // Passed as a function, because `invites` still has its default value in the constructor.
    preloadPages(() => [this.invites() ? 'AccessInviteDetailPage' : 'AccessManagementStatusPage']);
  }

  private async openNext(order?: VisitOrder): Promise<void> {
    const detail = this.invites() ? 'AccessInviteDetailPage' : 'AccessManagementDetailPage';
    // After a lost reply, the next attempt may find that the host has already answered the booking.
    const isAnswered = Number(order?.visitorStatus) > 0;
    // A new invitation opens its details, and a renewed one ends with the toast below. A booking
    // with status "1" also opens its details, while one with status "0" or no status goes to the
    // status page, since neither 0 nor NaN is above 0.
    const opensDetail = this.invites() ? !this.obj() : isAnswered;
    if (order?.id && opensDetail) {
      // The details are pushed before the form closes, so that going back from them does not lead
      // to a form already submitted.
      await this.nav.push(detail, { id: order.id });
      await this.page.close();
    } else if (this.invites()) {
      this.util.presentToast('保存成功');
      this.page.closeSoon(undefined, 2000);
    } else {
      // Going back will skip this form (see `backToList`).
      this.page.leaving.set(true);
      // Waits for the result of the status page. Without one, the form stays marked as leaving.
      const booksAgain = await this.nav.open('AccessManagementStatusPage', { accData: order });
      if (!booksAgain) return;
      // The form is in use again, so going back must no longer skip it. Only the host's number is
      // cleared, and the visitor's data stays for the next booking.
      this.page.leaving.set(false);
      this.draft.of(this.phone).set('');
    }
  }
}
