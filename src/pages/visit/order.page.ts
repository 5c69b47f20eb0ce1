/*
 * Shows one visit with the headings, notes and buttons that `VIEWS` defines for the viewer. The
 * loaded order flows into `shown`, whose status as a number decides the tag, the notes, the
 * history and the buttons in the footer. A tapped button first asks the user, then `change` sends
 * the new status or the deletion, and on success the new status is written into `shown` without
 * waiting for a reload. Tapped notifications and changed records load the order again, unless it
 * has been deleted.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines, type Line } from '../../components/records/lines.component';
import { Contact } from '../../components/rows/contact.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page, whenNotificationTapped } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { whenChanged } from '../../core/requests/record-changes';
import { formatTime, minuteOf } from '../../core/texts/days';
import { backToList } from './back-to-list';
import { VIEWS, type OrderButton, type View } from './views';
import { STATUSES, validUntil } from './visit';
import { VisitService, type VisitOrder } from './visit.service';

const MINUTE = 'yyyy/MM/dd HH:mm';
/** The app's own status for an order that was just deleted. */
const DELETED = 7;

/** The details of a visit, as the visitor, the host or the inviter sees them. */
@Component({
  selector: 'app-visit-order-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Contact, IonContent, IonFooter, Lines, LoadStateComponent, PageHeader],
  template: `
    <ion-header [heading]="view().heading" />
    <ion-content>
      @if (shown(); as order) {
        <section class="card padded" tabindex="0">
          @if (notes().length && view().notesHeading) {
            <h3>{{ view().notesHeading }}</h3>
          }
          <header>
            <h2 class="grow">预约状态</h2>
            @if (state(); as state) {
              <strong class="tag" role="status" [class]="state.colour">{{ state.label }}</strong>
            }
          </header>
          <p>
            预约到访时间：<strong>{{ minuteOf(order.orderTime) }}</strong>
          </p>
          @for (note of notes(); track note) {
            <p>{{ note }}</p>
          }
        </section>
        @if (view().hostHeading; as title) {
          <section class="card">
            <h3>{{ title }}</h3>
            @if (viewer() === 'visitor') {
              <button
                contact
                [name]="order.interviewee"
                [phone]="order.intervieweeMobile"
                (click)="calls.confirmCall(order.intervieweeMobile)"
              >
                <span class="soft">{{ order.intervieweeMobile }}</span>
                <div class="soft small">{{ order.domainName }}</div>
              </button>
            } @else {
              <div class="block">
                <strong>{{ order.interviewee }}</strong>　{{ order.intervieweeMobile }}
                <div class="soft small">{{ order.domainName }}</div>
              </div>
            }
          </section>
        }
        <section class="card">
          <h3>{{ view().visitorHeading }}</h3>
          @if (viewer() === 'host') {
            <button contact [name]="order.name" [phone]="order.mobile" (click)="calls.confirmCall(order.mobile)">
              <span class="soft">{{ order.mobile }}</span>
            </button>
          }
          <app-lines [lines]="visitor()" />
          @if (viewer() !== 'visitor') {
            <h3>随访信息</h3>
          }
          <app-lines [lines]="purpose()" />
        </section>
        @if (history().length) {
          <section class="card">
            <h3>预约明细</h3>
            <app-lines [lines]="history()" />
          </section>
        }
      } @else {
        <app-load-state [of]="opened" />
      }
    </ion-content>
    @if (buttons().length || repeatLabel() || isActive()) {
      <ion-footer class="actions">
        @for (button of buttons(); track button.text) {
          <button
            [class]="button.newStatus === 1 ? 'main' : 'second red'"
            [disabled]="change.busy()"
            (click)="askAndChange(button)"
          >
            {{ button.text }}
          </button>
        }
        @if (isActive()) {
          <button class="main" (click)="back()">返回预约列表</button>
        }
        @if (repeatLabel(); as text) {
          <button class="main" [disabled]="change.busy()" (click)="repeat()">{{ text }}</button>
        }
      </ion-footer>
    }
  `,
  styleUrl: './order.page.css',
})
export class VisitOrderPage {
  readonly page = inject<Page<void>>(Page);
  readonly viewer = input.required<keyof typeof VIEWS>();
  readonly id = input.required<string>();

  protected readonly calls = inject(PhoneCallService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(VisitService);
  private readonly util = inject(UtilService);

  /**
   * Typed as `View`, so that members which only some of the views have, such as `repeat`, can be
   * read for each viewer.
   */
  protected readonly view = computed((): View => VIEWS[this.viewer()]);
  /**
   * The first function yields what to load, and the second one loads it. The inputs are read
   * inside the function because they are not set yet at this point.
   */
  protected readonly opened = loaded(
    () => ({ side: this.view().side, id: this.id() }),
    async ({ side, id }) => {
      const reply = await this.service.read(side, id);
      // Visitors get a fixed text in place of the service's reason for a refusal. The rest of the
      // reply is kept, so it still counts as refused.
      return side === 'visitor' && !reply.ok && reply.refused
        ? { ...reply, message: '获取数据失败，请返回重试' }
        : reply;
    },
  );
  /** The order as loaded, or with the status that the user has just set. */
  protected readonly shown = linkedSignal(() => this.opened.data());
  protected readonly minuteOf = minuteOf;
  /**
   * NaN stands for "no order or no status". It equals no status and finds no entry in a lookup, so
   * no tag and no buttons appear. Without the fallback, a null status would become 0, which is the
   * status of a visit that awaits a reply.
   */
  private readonly status = computed(() => Number(this.shown()?.visitorStatus ?? NaN));
  protected readonly state = computed(() => STATUSES[this.status()]);
  /**
   * Has to be called during construction, because `backToList` uses `inject` and `effect`. It gets
   * a function, since the view depends on an input that is set later.
   */
  protected readonly back = backToList(() => this.view().list);

  /** Whether the visit is granted and not over yet. */
  protected readonly isActive = computed(() => this.status() === 1 || this.status() === 2);
  /**
   * Buttons are defined per status, and a status without an entry has none. A button that names no
   * right is shown to everyone.
   */
  protected readonly buttons = computed(() =>
    (this.view().buttons[this.status()] ?? []).filter(({ right }) => !right || this.profile.checkPermission(right)),
  );
  protected readonly repeatLabel = computed(() => {
    const { repeat } = this.view();
    // Only an expired visit can be repeated, and only if the view offers it and the user has the
    // right. The empty text hides the button.
    return this.status() === 5 && repeat && this.profile.checkPermission(repeat.right) ? repeat.text : '';
  });

  protected readonly notes = computed((): string[] => {
    const { notes } = this.view();
    const order = this.shown();
    if (!notes || !order) return [];
    // The end of validity is computed from the order and not from its status, so a granted visit
    // can already be past it.
    const end = validUntil(order);
    const until = `有效期截止到：${formatTime(end, MINUTE)}`;
    switch (this.status()) {
      case 1:
        // Status 1 can outlast the validity. The note that the visit is valid is then dropped, and
        // only the end time remains.
        return end > Date.now() ? [notes.valid, until] : [until];
      case 2:
        return [notes.arrived, notes.valid];
      case 3:
        return [notes.left, '预约已结束'];
      case 5:
        return [notes.expired, until];
      default:
        return [];
    }
  });
  protected readonly visitor = computed((): Line[] => {
    const { name, sex, mobile, idCard } = this.shown() ?? {};
    // Hosts see the name and the phone number on the button that calls the visitor.
    const hasCallButton = this.viewer() === 'host';
    // The empty texts keep the data of the call button from appearing twice.
    return [
      ['姓名', hasCallButton ? '' : name],
      ['性别', sex],
      ['手机号', hasCallButton ? '' : mobile],
      ['证件号码', idCard],
    ];
  });
  protected readonly purpose = computed((): Line[] => {
    const { followNumber, licensePlate, reason } = this.shown() ?? {};
    // Missing details get a default text: without a number of companions the line reads "0人", and
    // without a licence plate "无".
    return [
      ['随访人数', `${followNumber || 0}人`],
      ['车牌号', licensePlate || '无'],
      ['来访事由', reason || '未填写'],
    ];
  });
  protected readonly history = computed((): Line[] => {
    const order = this.shown();
    // Written as a negation so that NaN is caught too: `NaN > 0` is false, and so is `NaN <= 0`.
    // Visits that still await a reply (status 0) and deleted ones have no history.
    if (!order || !(this.status() > 0) || this.status() === DELETED) return [];
    // The second line shows the time of the answer, labelled as failed for status 4 and as
    // successful for the others. Inviters get no time there. The time of expiry is filled in only
    // for status 5.
    return [
      [this.view().createdLabel, minuteOf(order.createTime)],
      [this.status() === 4 ? '预约失败' : '预约成功', this.viewer() === 'inviter' ? '' : minuteOf(order.auditTime)],
      ['到访时间', minuteOf(order.visitTime)],
      ['签离时间', minuteOf(order.leaveTime)],
      ['过期时间', this.status() === 5 ? formatTime(validUntil(order), MINUTE) : ''],
    ];
  });

  protected readonly change = action(
    (order: VisitOrder, { newStatus }: OrderButton) => {
      const { side } = this.view();
      // A button without `newStatus` deletes the order.
      return newStatus ? this.service.change(side, order, newStatus) : this.service.remove(side, order);
    },
    {
      cover: null,
      changes: 'accessStaf',
      // The default turns a button without `newStatus` into the status `DELETED`, matching the
      // deletion above.
      done: async (_, order, { newStatus = DELETED }) => {
        // A copy with the new status updates the tag, notes and buttons at once. It lasts until
        // `opened` delivers new data, which replaces it.
        this.shown.set({ ...order, visitorStatus: newStatus });
        if (this.viewer() === 'visitor') {
          // Visitors see the outcome on a page of its own. For them, each change other than a
          // deletion is shown as a cancellation.
          await this.nav.push('AccessManagementStatusPage', {
            outcome: newStatus === DELETED ? 'deleted' : 'cancelled',
          });
        } else if (newStatus === DELETED) {
          // Hosts and inviters leave the page only after a deletion. After other changes they stay
          // and see the new status.
          this.util.presentToast('删除成功');
          this.page.closeSoon(undefined, 2000);
        }
      },
      failed: ({ refused, message }) => {
        // As with loading, visitors get a fixed text for a refusal, while hosts and inviters see
        // the service's message.
        if (refused) this.util.ionAlert(this.viewer() === 'visitor' ? '处理失败，请重试' : message);
        else this.util.presentToast(message);
      },
    },
  );

  constructor() {
    // A deleted order must not be loaded again, because fresh data would replace the status
    // `DELETED` in `shown`.
    const reload = () => void (this.status() !== DELETED && this.opened.reload());
    whenNotificationTapped(reload);
    whenChanged(() => 'accessStaf', reload);
    // Loads ahead only what the current status can lead to: the form if the visit can be repeated,
    // and the status page if a visitor has buttons to tap. Null entries stand for nothing to load.
    preloadPages(() => [
      this.repeatLabel() ? this.view().form : null,
      this.viewer() === 'visitor' && this.buttons().length ? 'AccessManagementStatusPage' : null,
    ]);
  }

  protected async askAndChange(button: OrderButton): Promise<void> {
    // Taken before the question, so the change applies to the order that the user was looking at,
    // even if a reload replaces `shown` while the dialog is open.
    const order = this.shown();
    const { question: message, cancel } = button;
    if (order && (await this.util.ask({ message, cancel }))) await this.change.run(order, button);
  }

  protected repeat(): void {
    // Hands the order over as `obj`, the input from which the visit form fills its fields.
    void this.nav.push(this.view().form, { obj: this.shown() });
  }
}
