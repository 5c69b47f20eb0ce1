/*
 * Shows how many patrols are done and open in each cycle, and leads to the matching list. One
 * reply fills `counts` for both the user and the school, and the chosen tab only selects which
 * half `shownCounts` exposes, so switching tabs needs no request. The counts load again when the
 * page is shown, when a patrol changes or when the school changes.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarClearOutline, calendarNumberOutline, calendarOutline, flagOutline } from 'ionicons/icons';
import { PageHeader } from '../../../components/page/page-header.component';
import { ScanButton } from '../../../components/page/scan-button.component';
import { Tabs } from '../../../components/page/tabs.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { ProfileService } from '../../../core/profile.service';
import { whenShownOrChanged } from '../../../core/requests/record-changes';
import { Turns } from '../../../core/requests/turns';
import { StatePipe } from '../../../pipes/state.pipe';
import { PlanningService, type CycleCounts } from '../planning/planning.service';
import { releasing } from './releasing';

/**
 * The template shows these tabs only to users who may release patrols. The first entry is the
 * initial `scope`, so everyone starts with their own patrols.
 */
const SCOPES = [
  { label: '我的巡查', ofSchool: false },
  { label: '校园所有巡查', ofSchool: true },
];

@Component({
  selector: 'app-patrol-index-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, IonIcon, PageHeader, ScanButton, StatePipe, Tabs],
  template: `
    <ion-header heading="安全巡查">
      @if (releasing.allowed()) {
        <app-scan-button label="扫码发布" (scan)="releasing.scan()" />
      }
      @if (releasing.allowed()) {
        <app-tabs below [tabs]="scopes" [(chosen)]="scope" />
      }
    </ion-header>
    <ion-content>
      @let shown = shownCounts();
      @for (cycle of cycles; track cycle.type) {
        <button class="card row opens" (click)="open(cycle.type)">
          <ion-icon [name]="cycle.icon" aria-hidden="true" />
          <span>
            <strong>{{ cycle.type | state }}</strong>
            <span class="soft">
              {{ shown[cycle.type + 'Checked'] }}&nbsp;已巡查
              <b [class.open]="shown[cycle.type + 'New']">{{ shown[cycle.type + 'New'] }}&nbsp;未巡查</b>
            </span>
          </span>
        </button>
      }
    </ion-content>
    @if (releasing.allowed()) {
      <ion-footer class="actions"><button class="main" (click)="releasing.release()">发布巡查</button></ion-footer>
    }
  `,
  styles: `
    .row {
      width: calc(100% - 2 * var(--edge));
      min-height: 88px;
      border-radius: var(--round);
    }
    .row ion-icon {
      padding: 12px;
      border-radius: 50%;
      background: var(--blue-soft);
      color: var(--blue);
      font-size: 26px;
    }
    strong {
      display: block;
      font-size: var(--large);
    }
    .soft {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--gap);
    }
    b {
      font-weight: 400;
    }
    .open {
      color: var(--orange);
      font-weight: 600;
    }
  `,
})
export class PatrolIndexPage {
  private readonly nav = inject(NavService);
  private readonly planning = inject(PlanningService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  /**
   * `releasing()` calls `inject`, so it has to run during construction, as in this initializer.
   */
  protected readonly releasing = releasing();
  protected readonly scopes = SCOPES;
  protected readonly scope = signal(SCOPES[0]!);
  /**
   * Each `type` has three uses: as input of the `state` pipe, as prefix of the count keys and as
   * parameter of the next page. For example, 'day' reads `dayChecked` and `dayNew`, so a changed
   * `type` would also need other keys in `CycleCounts`.
   */
  protected readonly cycles = [
    { type: 'day', icon: 'calendar-clear-outline' },
    { type: 'week', icon: 'calendar-outline' },
    { type: 'month', icon: 'calendar-number-outline' },
    { type: 'special', icon: 'flag-outline' },
  ];

  /** Whether to show the whole school's patrols. Only users who may release plans see them. */
  private readonly ofSchool = computed(() => this.releasing.allowed() && this.scope().ofSchool);
  /**
   * Empty until the first reply. The cards then appear without numbers, because the template
   * renders a missing count as empty text.
   */
  private readonly counts = signal<{ my?: CycleCounts; school?: CycleCounts }>({});
  private readonly turns = new Turns();
  /**
   * The template indexes this value directly, so a half that is missing from the reply has to
   * become {}.
   */
  protected readonly shownCounts = computed(() => this.counts()[this.ofSchool() ? 'school' : 'my'] ?? {});

  constructor() {
    // Ionicons finds an icon by name only after it is registered. The names in `cycles` are the
    // kebab-case forms of these keys, such as 'flag-outline' for `flagOutline`.
    addIcons({ calendarClearOutline, calendarNumberOutline, calendarOutline, flagOutline });
    whenShownOrChanged(
      () => {
        // Reading this signal makes the counts reload when a scan switches the school.
        this.profile.currentRet();
        return 'patrol';
      },
      () => void this.loadCounts(),
    );
  }

  /** `PatrolTaskPage` lists plans, despite its name. */
  protected open(type: string): void {
    // The school's view first lists plans, while the user's own view goes straight to tasks. For
    // example, 'week' on the first tab opens `PatrolListPage` with 'week' and `school: false`.
    // That page converts the type to upper case for its heading.
    if (this.ofSchool()) void this.nav.push('PatrolTaskPage', { type });
    else void this.nav.push('PatrolListPage', { type, school: false });
  }

  private async loadCounts(): Promise<void> {
    // Taken before the request starts, so that overlapping loads are ranked by their start and not
    // by the arrival of their replies.
    const isNewest = this.turns.next();
    const reply = await this.planning.countCycles();
    // Drops a reply that a later load has overtaken. This also covers failures, so no message
    // appears for an outdated request.
    if (!isNewest()) return;
    // A failed load leaves the previous counts on the screen.
    if (reply.ok) this.counts.set(reply.data ?? {});
    else this.util.presentLoadFailure(reply.message);
  }
}
