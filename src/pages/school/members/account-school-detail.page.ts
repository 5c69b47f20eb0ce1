/*
 * Shows the user's membership in one school and holds the steps to end it. `removeCheck` asks
 * first and then runs `removeBind`, which removes the relation through `BindingService`. Success
 * clears the current relation and closes the page, while failure only shows a message.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { action } from '../../../core/requests/action';
import { BindingService, getPositions, type DomainPerson } from './binding.service';

/** No button calls `removeCheck` yet. */
@Component({
  selector: 'app-account-school-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, PageHeader],
  template: `
    <ion-header heading="我的校园账号" />
    <ion-content>
      <div class="card">
        <div class="row">
          <span class="name">姓名</span><span class="value">{{ item().name }}</span>
        </div>
      </div>
      <div class="card">
        <div class="row">
          <span class="name">学校</span><span class="value">{{ item().relation?.domainInfo?.name }}</span>
        </div>
        <div class="row">
          <span class="name">职位</span><span class="value">{{ positions(item()) }}</span>
        </div>
      </div>
      <div class="card">
        <div class="row">
          <span class="name">初次绑定时间</span>
          <span class="value">{{ item().createTime | date: 'yyyy年MM月dd日' }}</span>
        </div>
      </div>
    </ion-content>
  `,
})
export class AccountSchoolDetailPage {
  readonly item = input.required<DomainPerson>();

  readonly page = inject<Page<void>>(Page);
  private readonly bindings = inject(BindingService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  protected readonly positions = getPositions;

  /**
   * Nothing is sent unless the user confirms. `removeBind` is a field declared further down, which
   * works because this method can run only after construction.
   */
  async removeCheck(): Promise<void> {
    if (await this.util.ask({ header: '确认解除绑定？', cancel: '取消' })) await this.removeBind.run();
  }

  /**
   * `item` is a required input and has no value during construction, so it must be read inside the
   * callback. The id is that of the relation, not of the member or the school.
   */
  private readonly removeBind = action(() => this.bindings.removePerson(this.item().id), {
    cover: '正在解除',
    // The removed relation may be the current one, so the selection is dropped whichever
    // membership was removed.
    afterSuccess: () => {
      localStorage.removeItem('recent');
      // `MessagePage` then selects another relation, or asks which one.
      this.profile.setCurrentRet(null);
    },
    done: () => this.page.close(),
    failed: () => this.util.presentToast('解除失败'),
  });
}
