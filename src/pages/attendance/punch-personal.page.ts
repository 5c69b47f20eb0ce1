import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { ProfileService } from '../../core/profile.service';
import type { TappedPerson } from './attendance.service';
import { PERSONAL, type MonthPerson } from './month-kinds';
import { PunchMonth } from './punch-month.component';

/** The attendance of the user, or of a person tapped in a list. */
@Component({
  selector: 'app-punch-personal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, PunchMonth],
  template: `
    <ion-header heading="本人考勤" />
    <ion-content><app-punch-month [kind]="kind" [person]="person()" [day]="userData()?.signTime" /></ion-content>
  `,
})
export class PunchPersonalPage {
  readonly userData = input<TappedPerson>();

  private readonly profile = inject(ProfileService);
  protected readonly kind = PERSONAL;
  protected readonly person = computed((): MonthPerson => {
    const other = this.userData();
    if (!other) {
      const { domainUserId = '', name = '' } = this.profile.currentRet() ?? {};
      return { id: domainUserId, name, bindType: '1' };
    }
    const { domainUserId, name, profile, className, bindType } = other;
    return { id: domainUserId, name, picture: profile?.avatar, place: className, bindType };
  });
}
