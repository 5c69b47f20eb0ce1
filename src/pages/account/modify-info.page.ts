/*
 * Edits one text field of the user's profile, chosen by the page's `type` input. The type selects
 * a row of `FIELDS` for the title, the length limit and whether the field may be empty, and also
 * the profile property to read and update. The page closes after a successful update.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { MY_TYPE } from '../../core/texts/code-tables';
import { FocusedDirective } from '../../directives/focused.directive';
import { OwnAccountService } from './own-account.service';

/**
 * The union of the values in `MY_TYPE`, which serve as property names of the profile.
 */
type MyType = (typeof MY_TYPE)[keyof typeof MY_TYPE];

/**
 * The `Record` type makes the compiler demand a row for each value of `MY_TYPE`, so a new type
 * can't be added without its title and limits.
 */
const FIELDS: Record<MyType, { title: string; maxLength: number; required: boolean }> = {
  nickName: { title: '昵称', maxLength: 16, required: true },
  realName: { title: '真实姓名', maxLength: 16, required: true },
  address: { title: '地区', maxLength: 50, required: false },
};

@Component({
  selector: 'app-modify-info-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FocusedDirective, IonContent, PageHeader],
  template: `
    <ion-header backText="取消" [heading]="field().title">
      <button class="link" (click)="modify.run()">完成</button>
    </ion-header>
    <ion-content>
      <form class="card" (submit)="modify.run(); $event.preventDefault()">
        <input
          #text
          focused
          class="row"
          [attr.aria-label]="field().title"
          [placeholder]="'请输入' + field().title"
          [maxLength]="field().maxLength"
          [value]="value()"
          (input)="value.set(text.value)"
        />
      </form>
    </ion-content>
  `,
  styles: `
    input {
      border: 0;
    }
  `,
})
export class ModifyInfoPage {
  readonly type = input.required<MyType>();

  private readonly page = inject(Page);
  private readonly profile = inject(ProfileService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly field = computed(() => FIELDS[this.type()]);
  /**
   * Writable, but computed again when the profile or the type changes, which replaces what the
   * user has typed. A missing `realName` falls back to `name`: with an empty `realName` and the
   * name "Li" the field starts with "Li", whereas an empty `nickName` stays empty.
   */
  protected readonly value = linkedSignal(() => {
    const user = this.profile.user();
    return user?.[this.type()] || (this.type() === 'realName' && user?.name) || '';
  });

  /**
   * Serves both the header button and the Enter key through the form's submit.
   */
  protected readonly modify = action(
    () => {
      const { title, required } = this.field();
      // Sends an object with a single property, such as `nickName`, so other profile fields aren't
      // part of the request. An empty address goes through, which lets the user clear it, but an
      // empty nickname ends in the toast.
      if (this.value() || !required) return this.account.update({ [this.type()]: this.value() });
      this.util.presentToast(`${title}不能为空`);
      return undefined;
    },
    { cover: '', done: () => this.page.close() },
  );
}
