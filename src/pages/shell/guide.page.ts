/*
 * Shows one of three fixed hints, each an icon with a sentence, above a button that closes the
 * page. The `guide` input selects the hint.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { appsOutline, personOutline, scanOutline } from 'ionicons/icons';
import { Page } from '../../core/navigation/page';

addIcons({ appsOutline, personOutline, scanOutline });

/**
 * The order matters, because `guide` is a position in this list, counted from 1.
 */
const GUIDES = [
  { icon: 'scan-outline', text: '扫一扫墙上或设备上的二维码，马上处理或上报' },
  { icon: 'apps-outline', text: '学校开通的应用都在这里，按分类查找' },
  { icon: 'person-outline', text: '在这里修改资料、密码和设置' },
];

/** Full-screen introduction to a tab. No page opens this one yet. */
@Component({
  selector: 'app-guide-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <ion-icon [name]="shown().icon" aria-hidden="true" />
    <h1>{{ shown().text }}</h1>
    <button class="main" (click)="page.close()">知道了</button>
  `,
  styles: `
    :host {
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 32px;
      padding: 32px;
      background: var(--surface);
      text-align: center;
    }
    ion-icon {
      color: var(--blue);
      font-size: 96px;
    }
    h1 {
      font-size: 22px;
    }
  `,
})
export class GuidePage {
  /** 1 for "待办", 2 for "应用", 3 for "我的". */
  readonly guide = input(1);
  readonly page = inject<Page<never>>(Page);
  /**
   * A `guide` of 2 reads index 1, the hint about apps. Numbers outside 1 to 3, such as 0 or 4,
   * find nothing and show the first hint.
   */
  protected readonly shown = computed(() => GUIDES[this.guide() - 1] ?? GUIDES[0]!);
}
