/*
 * Loads one contingency plan by its id and prepares its parts for the template. The routes, the
 * equipment and the team come from the same load, and each passes through `readable`, which checks
 * a separate right. `pictures` and `firstWithPhone` build on these filtered lists, so they keep to
 * the same rights.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { PreviewService } from '../../components/media/preview.service';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Article } from '../../components/records/article.component';
import { RichText } from '../../components/records/rich-text.component';
import { Contact } from '../../components/rows/contact.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { ProfileService } from '../../core/profile.service';
import { mToMs } from '../../core/texts/times';
import { AppIcon } from '../../directives/app-icon.directive';
import { SafetyDocumentService } from './safety-document.service';

/** A contingency plan. The main button calls the first team member with a phone number. */
@Component({
  selector: 'app-contingency-plan-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AppIcon,
    Article,
    Contact,
    DatePipe,
    IonContent,
    IonFooter,
    IonIcon,
    LoadStateComponent,
    PageHeader,
    RichText,
  ],
  templateUrl: './contingency-plan.page.html',
  styleUrl: './contingency-plan.page.css',
})
export class ContingencyPlanPage {
  readonly id = input.required<number>();

  private readonly documents = inject(SafetyDocumentService);
  private readonly profile = inject(ProfileService);
  protected readonly calls = inject(PhoneCallService);
  protected readonly preview = inject(PreviewService);

  protected readonly ms = mToMs;
  protected readonly plan = loaded(this.id, (id) => this.documents.plan(id));
  protected readonly routes = computed(() => this.readable('picture', this.plan.data()?.pictureList));
  /**
   * A route without an image gives '' rather than being left out, so that a position in `pictures`
   * matches the same position in `routes`.
   */
  protected readonly pictures = computed(() => this.routes().map(({ image = '' }) => image));
  protected readonly equipment = computed(() => this.readable('equipment', this.plan.data()?.equipmentList));
  protected readonly team = computed(() => this.readable('person', this.plan.data()?.personList));
  /**
   * Skips people whose number is missing or empty. The result is undefined if nobody has a number,
   * and also if the user may not read the team.
   */
  protected readonly firstWithPhone = computed(() => this.team().find(({ mobile }) => mobile));

  constructor() {
    closeWhenRefused(this.plan);
  }

  /**
   * Without the right, a part looks the same as one with no entries. The default covers the time
   * before the plan has loaded.
   */
  private readable<T>(part: 'picture' | 'equipment' | 'person', list: readonly T[] = []): readonly T[] {
    return this.profile.checkPermission(`contingen.${part}:read`) ? list : [];
  }
}
