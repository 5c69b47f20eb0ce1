import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle } from 'ionicons/icons';
import { Page } from '../../core/navigation/page';
import { convertDayOfWeek } from '../../core/texts/code-tables';
import { formatTime } from '../../core/texts/days';
import { millisecondsOf } from '../../core/texts/times';
import type { PoliceSign } from './police.service';

addIcons({ checkmarkCircle });

const SHOWN_MS = 3000;

/** Confirms a sign-in and closes by itself. `SignListPage` then opens the log, unless the user has left this page. */
@Component({
  selector: 'app-signed-in-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <p>{{ formatTime(signData().signDate, 'yyyy.MM.dd') }} {{ weekday() }}</p>
    <ion-icon name="checkmark-circle" aria-hidden="true" />
    <h1>签到成功</h1>
    <h2>{{ signData().signPositionName }}</h2>
    <p class="soft">{{ formatTime(signData().signDate, 'yyyy年MM月dd日 HH:mm') }}</p>
  `,
  styles: `
    :host {
      align-items: center;
      justify-content: center;
      gap: var(--gap);
      padding: var(--edge);
      background: var(--surface);
      text-align: center;
    }
    ion-icon {
      color: var(--green);
      font-size: 96px;
    }
  `,
  host: { role: 'status' },
})
export class SignedInPage {
  readonly page = inject<Page<string>>(Page);
  readonly signData = input.required<PoliceSign>();
  protected readonly formatTime = formatTime;
  protected readonly weekday = computed(() =>
    convertDayOfWeek(new Date(millisecondsOf(this.signData().signDate)).getDay()),
  );

  constructor() {
    // If the user has opened another page, there is no result, so that the log doesn't open over that page.
    setTimeout(() => void this.page.close(this.page.shown() ? this.signData().id : undefined), SHOWN_MS);
  }
}
