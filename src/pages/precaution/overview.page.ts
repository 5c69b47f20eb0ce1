/*
 * Shows three cards, for people, equipment and technical systems, with red tags for what is wrong
 * in each. The school is loaded first; staffing, equipment faults and system faults wait for it,
 * and the bureau's standard waits for staffing. `figures` and `cards` are computed from whatever
 * has arrived, so tags appear one by one as replies come in. The combined state of all five loads
 * drives the load indicator and a single toast at the end.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { flame, people, videocam } from 'ionicons/icons';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded, combineLoads } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import type { Reply } from '../../core/requests/api.service';
import { PrecautionService } from './precaution.service';
import { isUnderstaffed, withBureauStandard, type Figure, type SchoolFigures } from './school-figures';

// The keys are also the `icon` values of the cards, which serve as CSS classes too, so a renamed
// icon needs a renamed style.
addIcons({ flame, people, videocam });

/**
 * Accepts numbers and numeric text: "3" gives true and "0" false. A missing count becomes NaN,
 * which is not above 0, so it sets no tag.
 */
const isPositive = (count: Figure | undefined) => Number(count) > 0;
/**
 * Keeps the order in which the keys are written, so tags have a fixed order. With 未达标 true, 超龄
 * false and 高危 true, the result is 未达标, 高危.
 */
const trueKeys = (all: Record<string, boolean>) => Object.keys(all).filter((mark) => all[mark]);

@Component({
  selector: 'app-precaution-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="三防配备" />
    <ion-content>
      @for (card of cards(); track card.title) {
        <button class="card" [class]="card.icon" (click)="nav.push(card.opens, { figures })">
          <ion-icon [name]="card.icon" aria-hidden="true" />
          <strong>{{ card.title }}</strong>
          @for (mark of card.marks; track mark) {
            <span class="tag red">{{ mark }}</span>
          }
          <span class="about">{{ card.about }}</span>
        </button>
      }
      <!-- To users, a card without tags means that nothing is wrong, so missing data must be visible. -->
      @if (loads.loading() || loads.message()) {
        <app-load-state [of]="loads" />
      }
    </ion-content>
  `,
  styles: `
    .card {
      position: relative;
      display: flex;
      flex-wrap: wrap;
      align-content: center;
      align-items: center;
      justify-content: center;
      gap: 8px;
      width: calc(100% - 2 * var(--edge));
      min-height: 148px;
      padding: var(--edge);
      background: var(--blue);
      color: #fff;
    }
    .flame {
      background: var(--orange);
    }
    .videocam {
      background: var(--green);
    }
    ion-icon {
      position: absolute;
      right: -12px;
      bottom: -20px;
      font-size: 120px;
      opacity: 0.14;
    }
    strong {
      font-size: 22px;
    }
    .about {
      width: 100%;
    }
    app-load-state {
      padding-block: var(--edge);
    }
  `,
})
export class PrecautionPage {
  private readonly precaution = inject(PrecautionService);
  protected readonly nav = inject(NavService);

  /**
   * The root of the chain. It must be declared before the loads below, because their initialisers
   * read `this.school.data` straight away.
   */
  private readonly school = loaded(
    () => null,
    () => this.precaution.school(),
  );
  /**
   * The only follow-up request that uses the school itself; the others just wait for a value.
   */
  private readonly staffing = this.loadAfter(this.school.data, (school) => this.precaution.staffing(school));
  /**
   * Waits for staffing because the standard is applied to `map_w`, which comes with that reply.
   */
  private readonly bureauStandard = this.loadAfter(this.staffing.data, () => this.precaution.bureauStandard());
  private readonly equipment = this.loadAfter(this.school.data, () => this.precaution.equipmentFaults());
  private readonly systems = this.loadAfter(this.school.data, () => this.precaution.systemFaults());
  /**
   * Every load belongs in here. One left out could fail without a message, and its card would look
   * as if nothing were wrong.
   */
  protected readonly loads = combineLoads(
    this.school,
    this.staffing,
    this.bureauStandard,
    this.equipment,
    this.systems,
  );

  /**
   * The template passes this signal itself, not its value, to the opened page, so figures that
   * arrive after the tap still reach that page.
   */
  protected readonly figures = computed<SchoolFigures>(() => {
    // The fallback to an empty object lets the destructuring work before staffing has arrived;
    // both parts are then undefined.
    const { map_r, map_w } = this.staffing.data() ?? {};
    return {
      facts: this.school.data(),
      people: map_r,
      equipment: map_w && withBureauStandard(map_w, this.bureauStandard.data() ?? {}),
    };
  });

  /**
   * `met` is compared with `false` strictly, so equipment that is not loaded yet gets no 未达标 tag.
   * `as const` keeps the page names as literal types for `nav.push`.
   */
  protected readonly cards = computed(() => [
    {
      title: '人防建设',
      about: '学校安全领导小组及保安人员情况',
      icon: 'people',
      opens: 'PrecautionPeopleGroupPage' as const,
      marks: trueKeys({
        未达标: isUnderstaffed(this.figures()),
        超龄: isPositive(this.staffing.data()?.belowAge),
        高危: isPositive(this.staffing.data()?.gwCount),
      }),
    },
    {
      title: '物防建设',
      about: '学校安保设施设备配备信息及可用状态统计',
      icon: 'flame',
      opens: 'PrecautionEquipmentGroupPage' as const,
      marks: trueKeys({
        未达标: this.figures().equipment?.met === false,
        故障: isPositive(this.equipment.data()?.faultNumber),
        过期: isPositive(this.equipment.data()?.expiredNumber),
      }),
    },
    {
      title: '技防建设',
      about: '学校安保技防设施配备信息及可用状态统计',
      icon: 'videocam',
      opens: 'PrecautionTechniquesGroupPage' as const,
      marks: trueKeys({ 故障: isPositive(this.systems.data()?.faultNumber) }),
    },
  ]);

  constructor() {
    const util = inject(UtilService);
    // Only a refusal of the school request closes the page. The other loads can fail while the
    // cards stay usable.
    closeWhenRefused(this.school);
    effect(() => {
      // Waiting until nothing is loading gives one toast for all loads instead of one per reply. A
      // refused school is left out, since `closeWhenRefused` already deals with it.
      if (!this.loads.loading() && !this.school.refusalCode()) util.presentToast(this.loads.message());
    });
    preloadPages(() => this.cards().map(({ opens }) => opens));
  }

  /** Loads data as soon as `known` returns a value. */
  private loadAfter<K, T>(known: () => K | undefined, load: (known: K) => Promise<Reply<T | undefined>>) {
    // Without a value, `load` is not called and the reply is a success with no data. If the school
    // fails, the loads that depend on it therefore add no errors of their own. The test is for
    // truthiness, so 0 or an empty text would count as no value too.
    return loaded(known, async (one): Promise<Reply<T | undefined>> =>
      one ? load(one) : { ok: true, data: undefined },
    );
  }
}
