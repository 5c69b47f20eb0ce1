/*
 * Shows the member described by a scanned code and binds it to the user's account on request. The
 * code supplies the names and ids, while the school's name and a student's class are loaded from
 * the platform for display. Tapping the button runs `bind`, and both outcomes show a message and
 * close the page. Nothing loaded here is sent with the binding, so it doesn't have to wait for
 * those loads.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Avatar } from '../../../components/rows/avatar.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { action } from '../../../core/requests/action';
import type { QrcodeInfo } from '../../../core/scan/qrcode.service';
import { MAP } from '../../../core/texts/texts';
import { BindingService } from './binding.service';

/** Binds the member in a scanned code to the user's account. */
@Component({
  selector: 'app-relation-bind-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonContent, PageHeader],
  template: `
    <ion-header heading="绑定角色" />
    <ion-content>
      <div class="card padded">
        <app-avatar />
        <h1>{{ data().params.userName }}</h1>
        <p>{{ school.data()?.name }}·{{ role() }}</p>
        @if (isStudent()) {
          <p>{{ pupil.data()?.data?.classRoom?.name }}</p>
        }
        <button class="main" (click)="bind.run()">添加绑定</button>
        <p class="soft small">绑定角色后，可以使用角色相应的功能模块</p>
      </div>
    </ion-content>
  `,
  styles: `
    .card {
      display: grid;
      justify-items: center;
      gap: var(--gap);
      text-align: center;
    }
    app-avatar {
      margin-top: var(--edge);
      font-size: 34px;
    }
  `,
})
export class RelationBindPage {
  readonly data = input.required<QrcodeInfo>();

  readonly page = inject(Page);
  private readonly bindings = inject(BindingService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  private readonly type = computed(() => this.data().params.type ?? '');
  /**
   * A type of "student" is looked up as "STUDENT". A type without a label gives an empty text.
   */
  protected readonly role = computed(() => MAP[this.type().toUpperCase()] ?? '');
  protected readonly isStudent = computed(() => this.type() === 'student');
  protected readonly school = loaded(
    () => this.data().domain,
    (domain) => this.bindings.school(domain),
  );
  /**
   * For other roles the source is undefined, and the load answers with an empty object instead of
   * asking for a student. The same happens if the code has no user id.
   */
  protected readonly pupil = loaded(
    () => (this.isStudent() ? this.data().params.userId : undefined),
    async (id) => (id ? this.bindings.pupil(id) : { ok: true, data: {} }),
  );

  protected readonly bind = action(
    () => {
      // Read when the user taps the button, so the binding uses the same data that the page shows.
      const { domain, params } = this.data();
      return this.bindings.bind({
        profileId: this.profile.user()?.id,
        domainUserId: params.userId ?? '',
        domain,
        name: params.userName ?? '',
        userType: this.type(),
      });
    },
    {
      cover: '正在绑定',
      // Also reached when the request failed but the reloaded relations contain the member, since
      // `BindingService.bind` then returns a successful reply.
      done: () => this.closeWith('绑定成功'),
      // A failure closes the page too, with the message from the reply, so another attempt needs
      // the page to be opened again.
      failed: ({ message }) => this.closeWith(message),
    },
  );

  private closeWith(message: string): Promise<void> {
    this.util.presentToast(message);
    return this.page.close();
  }
}
