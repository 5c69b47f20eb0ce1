/*
 * Lists constant gate records by day under the first of three tabs, and a tap on an entry opens
 * the detail page. Although the records need no loading, creating the page starts a request, and
 * its outcome decides whether the page stays open.
 */
import { ChangeDetectionStrategy, Component, effect, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { VisitService } from './visit.service';

/**
 * Shared by `tabs` and `tab`, because the template compares the two with `===`. A second object
 * with the same label would leave the page empty at the start.
 */
const ALL = { label: '所有记录' };

/** Sample data: no service provides gate records yet. */
const DAYS = [
  {
    date: '2026-12-30',
    entries: [
      { time: '16:42', title: '顾雨桐刷IC卡从东门离校' },
      { time: '07:38', title: '顾雨桐刷IC卡从东门进校' },
    ],
  },
  { date: '2026-12-29', entries: [{ time: '07:41', title: '顾俊杰刷IC卡从南门进校' }] },
  { date: '2026-12-28', entries: [{ time: '16:35', title: '顾思琪刷IC卡从东门离校' }] },
];

@Component({
  selector: 'app-access-records-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, Tabs],
  template: `
    <ion-header heading="出入记录"><app-tabs below [tabs]="tabs" [(chosen)]="tab" /></ion-header>
    <ion-content>
      @if (tab() === tabs[0]) {
        @for (day of days; track day) {
          <details class="card" open>
            <summary class="row unfolds">{{ day.date }}</summary>
            @for (entry of day.entries; track entry) {
              <button class="row opens" (click)="nav.push('AccessRecordDetailPage')">
                <span class="grow">{{ entry.title }}</span>
                <time class="soft">{{ entry.time }}</time>
              </button>
            }
          </details>
        }
      }
    </ion-content>
  `,
})
export class AccessRecordsPage {
  protected readonly nav = inject(NavService);
  /** "进入" and "离开" stay empty until a service provides gate records. */
  protected readonly tabs = [ALL, { label: '进入' }, { label: '离开' }];
  protected readonly tab = signal(ALL);
  /**
   * The day and entry objects stay the same, so the template can track them by identity.
   */
  protected readonly days = DAYS;

  constructor() {
    // `inject` works only during construction, so the callbacks below use these constants.
    const service = inject(VisitService);
    const util = inject(UtilService);
    // Loads the schools only to check access: if the service refuses, the page closes.
    const schools = loaded(
      () => undefined,
      () => service.schools(),
    );
    // Deals with refusals alone. The effect below leaves them out and shows a toast for the other
    // messages.
    closeWhenRefused(schools);
    effect(() => {
      if (!schools.refusalCode()) util.presentToast(schools.message());
    });
  }
}
