import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { swapHorizontal } from 'ionicons/icons';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { sameId } from '../../core/texts/texts';
import { CHILD, type MonthPerson } from './month-kinds';
import { MonthsService } from './months.service';
import { PunchMonth } from './punch-month.component';

addIcons({ swapHorizontal });

@Component({
  selector: 'app-punch-child-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, LoadStateComponent, PageHeader, PunchMonth],
  template: `
    <ion-header heading="子女考勤">
      @if (children.data()?.[1]) {
        <button class="icon" aria-label="切换孩子" (click)="change()">
          <ion-icon name="swap-horizontal" aria-hidden="true" />
        </button>
      }
    </ion-header>
    <ion-content>
      @if (person(); as person) {
        <app-punch-month [kind]="kind" [person]="person" />
      } @else {
        <app-load-state [of]="children" empty="没有相关数据" />
      }
    </ion-content>
  `,
})
export class PunchChildPage {
  private readonly months = inject(MonthsService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);

  protected readonly kind = CHILD;
  protected readonly children = loaded(
    () => this.profile.currentRet()?.domain ?? '',
    (domain) => this.months.children(domain),
  );
  private readonly child = linkedSignal(() => this.children.data()?.[0]);
  protected readonly person = computed((): MonthPerson | undefined => {
    const child = this.child();
    if (!child) return undefined;
    const { id, name, photo, gradeName, className = '' } = child;
    return { id, name, picture: photo, place: `${gradeName || '未加入班级'}${className}` };
  });

  constructor() {
    preloadPages(() => ['AttendancePunchChildRelationPage']);
  }

  protected async change(): Promise<void> {
    const children = this.children.data() ?? [];
    const relation = this.child()?.id;
    const chosen = await this.nav.modal('AttendancePunchChildRelationPage', { relation, domainData: children });
    const child = children.find(({ id }) => sameId(id, chosen));
    if (child) this.child.set(child);
  }
}
