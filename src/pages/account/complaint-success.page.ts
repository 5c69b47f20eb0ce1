/*
 * Confirms the appeal and offers a single way out, the button in the header.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';

// The template finds this icon under its dashed name, "checkmark-circle".
addIcons({ checkmarkCircle });

@Component({
  selector: 'app-complaint-success-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, PageHeader],
  template: `
    <ion-header heading="账号申诉"><button class="link" (click)="nav.popToRoot()">完成</button></ion-header>
    <div class="form">
      <ion-icon class="picture" name="checkmark-circle" aria-hidden="true" />
      <h1 class="middle">提交成功</h1>
      <p class="middle">客服人员将在2个工作日内进行审核并处理，请保持通话通畅。以便相关人员第一时间与你取得联系。</p>
    </div>
  `,
  styleUrl: './form.css',
})
export class ComplaintSuccessPage {
  /**
   * Used by the template: `popToRoot` drops all the steps of the appeal at once, so the user
   * doesn't walk back through forms already filled in.
   */
  protected readonly nav = inject(NavService);
}
