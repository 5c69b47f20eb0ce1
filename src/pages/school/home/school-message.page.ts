/*
 * Lists the notices in the phone's database and opens the one that is tapped. The list isn't
 * limited to the school in `domain`, which just fills the card at the top. A tap marks the notice
 * as read and, depending on its type, leads to a page of the app, a web address or the detail
 * page.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Named } from '../../../components/rows/named.component';
import { OTHER_APPS } from '../../../core/device/other-apps';
import { NavService } from '../../../core/navigation/nav.service';
import { Clock } from '../../../core/texts/clock';
import { webUrl } from '../../../core/texts/texts';
import { LocalNotices, type LocalMessage } from './local-notices.service';

@Component({
  selector: 'app-school-message-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, Named, PageHeader],
  template: `
    <ion-header heading="校园通知" />
    <ion-content>
      @if (domain(); as school) {
        <div class="card"><app-named class="row" icon="school" [picture]="school.icon" [name]="school.name" /></div>
      }
      <div class="card">
        @for (notice of messageList.data(); track notice.id) {
          <button class="row" (click)="open(notice)">
            <span class="grow">
              <strong class="cut">{{ notice.title }}</strong>
              <span class="soft cut">{{ notice.message }}</span>
            </span>
            @if (!notice.isRead) {
              <span class="tag red">未读</span>
            }
            <span class="soft small">{{ age(notice.createTime) }}</span>
          </button>
        } @empty {
          <app-load-state [of]="messageList" empty="暂无新的通知" />
        }
      </div>
    </ion-content>
  `,
  styles: `
    .cut {
      display: block;
    }
  `,
})
export class SchoolMessagePage {
  readonly domain = input<{ icon?: string; name?: string }>();

  private readonly nav = inject(NavService);
  private readonly notices = inject(LocalNotices);
  private readonly otherApps = inject(OTHER_APPS);
  /**
   * The template calls this without its `Clock`, so the function must not rely on `this`.
   */
  protected readonly age = inject(Clock).age;
  protected readonly messageList = loaded(
    () => undefined,
    () => this.notices.all(),
  );

  protected async open(notice: LocalMessage): Promise<void> {
    // The write runs beside the navigation, so it doesn't delay the page. The reload waits for the
    // write, because an earlier one could still read the notice as unread.
    void this.notices.markRead(notice).then(() => this.messageList.reload());
    const { dataType, data = '' } = notice;
    // Any type other than "APP" and "URL", including a missing one, opens the detail page. A "URL"
    // notice whose `data` doesn't pass `webUrl` opens nothing, but is still marked as read.
    if (dataType === 'APP') await this.nav.pushNamed(data);
    else if (dataType !== 'URL') await this.nav.push('SchoolMessageDetailPage', { data: notice });
    else if (webUrl(data)) await (await this.otherApps()).open(data);
  }
}
