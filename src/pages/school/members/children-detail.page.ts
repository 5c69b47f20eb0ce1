/*
 * Shows one child's name, school and class, all taken from the `children` input without a request
 * of its own. It also holds the action that unbinds the child and the way to the child's other
 * accounts. After a successful removal the page closes with "refresh", which makes `ChildrenPage`
 * load its list again.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { action } from '../../../core/requests/action';
import { BindingService, type ChildStudent } from './binding.service';

/** No button calls `deleteRelation` or `pushRelated` yet. */
@Component({
  selector: 'app-children-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader],
  template: `
    <ion-header heading="我的孩子" />
    <ion-content>
      <div class="card">
        <div class="row">
          <span class="name">姓名</span><span class="value">{{ children().name }}</span>
        </div>
      </div>
      <div class="card">
        <div class="row">
          <span class="name">学校</span><span class="value">{{ children().schoolName }}</span>
        </div>
        <div class="row"><span class="name">身份</span><span class="value">学生</span></div>
        <div class="row">
          <span class="name">班级</span><span class="value">{{ children().gradeName }}{{ children().className }}</span>
        </div>
      </div>
    </ion-content>
  `,
})
export class ChildrenDetailPage {
  /** The child that the page shows. */
  readonly children = input.required<ChildStudent>();

  /**
   * "refresh" is the only result this page hands back. Closing without it leaves the list in
   * `ChildrenPage` as it was.
   */
  readonly page = inject<Page<'refresh'>>(Page);
  private readonly bindings = inject(BindingService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  /**
   * Removal takes the child's `id`, whereas `pushRelated` passes the member id in `userId`; the
   * two must not be swapped. Both the child and the user are read when the action runs, because a
   * required input has no value during construction.
   */
  readonly deleteRelation = action(() => this.bindings.removeChild(this.children().id, this.profile.user()?.id), {
    cover: null,
    done: () => {
      this.util.presentToast('解除绑定成功');
      // The value must stay truthy, since `ChildrenPage` reloads only then.
      return this.page.close('refresh');
    },
  });

  pushRelated(): void {
    void this.nav.push('ChildrenRelatedPage', { userId: this.children().userId });
  }
}
