/*
 * Lists devices as cards, each with a state tag, descriptive lines and, if known, the person in
 * charge. The branch and the condition arrive as inputs and are turned into objects that steer the
 * whole page: the heading, the tag, the request and the lines of each card. The items are loaded
 * for `id`, and until there are any, the load state takes the place of the list. A manager with a
 * mobile number becomes a call button; one without is plain text.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { WhenNear } from '../../components/lists/when-near.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines } from '../../components/records/lines.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { NamedPipe } from '../../pipes/named.pipe';
import { branchOf, conditionOf } from './things-branches';
import { ThingsService } from './things.service';

// Registers the icon when the module loads, so that `name="call"` in the template can be resolved.
addIcons({ call });

/** The used, faulty or expired items of a kind of device at one place. */
@Component({
  selector: 'app-items-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, Lines, LoadStateComponent, NamedPipe, PageHeader, WhenNear],
  template: `
    <ion-header [heading]="condition().title ?? ''" />
    <ion-content>
      @for (item of items.data(); track item) {
        <app-when-near [height]="240" [renderNow]="$index < 4">
          <ng-template>
            <article class="card padded">
              <header>
                <h2 class="grow">{{ item.device?.name || item.name | named }}</h2>
                <span class="tag" [class]="condition().colour">{{ condition().label }}</span>
              </header>
              <app-lines [lines]="branch().linesOf(item, condition(), areaName())" />
              @if (item.device?.manager; as manager) {
                @if (item.device?.mobile; as mobile) {
                  <button class="second" (click)="calls.confirmCall(mobile)">
                    管理负责人: {{ manager }} {{ mobile }}
                    <ion-icon name="call" aria-label="拨打电话" />
                  </button>
                } @else {
                  <p><span class="soft">管理负责人:</span> {{ manager }}</p>
                }
              }
            </article>
          </ng-template>
        </app-when-near>
      } @empty {
        <app-load-state [of]="items" />
      }
    </ion-content>
  `,
  styles: `
    header {
      display: flex;
      align-items: start;
      gap: var(--gap);
      margin-bottom: 8px;
    }
    h2 {
      font-weight: 600;
    }
    button,
    p {
      margin-top: var(--gap);
      padding-block: 4px;
    }
  `,
})
export class ItemsPage {
  /**
   * The transform runs on what the opener passes, so the code below reads a ready branch object
   * and never the raw input.
   */
  readonly branch = input.required({ transform: branchOf });
  /**
   * Supplies the `title` of the page, and the `label` and `colour` of the tag, which is therefore
   * the same on every card.
   */
  readonly condition = input.required({ transform: conditionOf });
  /** The id of the kind of device. */
  readonly id = input.required<string>();
  /**
   * Narrows the request to one place. The empty default is handed to the service as it is.
   */
  readonly areaId = input('');
  /**
   * Used only for display, in `linesOf`; the request goes by `areaId`.
   */
  readonly areaName = input('-');

  private readonly things = inject(ThingsService);
  protected readonly calls = inject(PhoneCallService);
  /**
   * `id` is passed as a signal, not as `this.id()`, because a required input throws if it is read
   * while the fields are being initialised. The other inputs are read inside the callback for the
   * same reason.
   */
  protected readonly items = loaded(this.id, (id) =>
    this.things.items(this.branch(), this.condition(), id, this.areaId()),
  );

  constructor() {
    closeWhenRefused(this.items);
  }
}
