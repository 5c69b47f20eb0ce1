/*
 * Shows one phone field and moves on to the second step when the form is submitted. The number
 * stays in this page's signal, and the push passes no parameters.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';
import { PhoneField } from './phone-field.component';

/** Account appeal, first step: the user's contact number. No service receives appeals yet. */
@Component({
  selector: 'app-complaint-first-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, PhoneField],
  template: `
    <ion-header heading="账号申诉" />
    <form (submit)="nav.push('ComplaintSecondPage'); $event.preventDefault()">
      <h2 class="required">联系电话</h2>
      <app-phone-field placeholder="请输入您的联系电话" [(phone)]="phone" />
      <p class="soft small">请填写可以联系到您的手机号，以便于我们通知审核结果</p>
      <button class="main">下一步</button>
    </form>
  `,
  styleUrl: './form.css',
})
export class ComplaintFirstPage {
  protected readonly nav = inject(NavService);
  /**
   * Bound both ways to the phone field. The submit handler doesn't read it, so an empty field
   * doesn't hold the user back.
   */
  protected readonly phone = signal('');
}
