/*
 * Shows the home page for the relation chosen in `ProfileService`, with its apps, messages,
 * notices and counters. The chosen relation drives everything: the loaders built by `ofRelation`
 * take it as their source, and `view` picks the family or staff layout from it. The loaded app
 * list then decides which apps and counters appear, and an effect fetches a number for each
 * visible counter into `numbers`. Switching the relation in the modal only sets it in the profile,
 * and the parts follow from there.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { bookOutline, flameOutline, footballOutline, notifications, swapHorizontalOutline } from 'ionicons/icons';
import { AppGrid } from '../../../components/lists/app-grid.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { whenShown } from '../../../core/navigation/page';
import { ProfileService, type Relation } from '../../../core/profile.service';
import type { Reply } from '../../../core/requests/api.service';
import { Clock } from '../../../core/texts/clock';
import { sameId } from '../../../core/texts/texts';
import { LocalNotices } from './local-notices.service';
import { COUNTERS, SchoolHomeService } from './school-home.service';

addIcons({ bookOutline, flameOutline, footballOutline, notifications, swapHorizontalOutline });

const VIEWS: Readonly<Record<string, 'family' | 'staff'>> = { PATRIARCH: 'family', STUDENT: 'family', STAFF: 'staff' };

/** The home page of a school, for families or for staff. No page opens this one yet. */
@Component({
  selector: 'app-school-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppGrid, IonContent, IonIcon, PageHeader],
  templateUrl: './school.page.html',
  styleUrl: './school.page.css',
})
export class SchoolPage {
  /** The user's relations in this school. */
  readonly domainData = input<Relation[]>([]);

  protected readonly nav = inject(NavService);
  private readonly home = inject(SchoolHomeService);
  private readonly localNotices = inject(LocalNotices);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly age = inject(Clock).age;
  protected readonly activities = [
    { icon: 'flame-outline', name: '消防演练' },
    { icon: 'football-outline', name: '阳光体育' },
    { icon: 'book-outline', name: '安全课堂' },
  ];
  protected readonly relation = this.profile.currentRet;
  /**
   * A type of "student" is looked up as "STUDENT" and gives "family". Without a relation, or with
   * a type outside the table, the result is undefined.
   */
  protected readonly view = computed(() => VIEWS[this.relation()?.userType.toUpperCase() ?? '']);

  /**
   * `ofRelation` reads `this.relation` as soon as it is called, so the fields built with it must
   * stay below `relation`.
   */
  private readonly appList = this.ofRelation((relation) => this.home.apps(relation));
  protected readonly messages = this.ofRelation((relation) => this.home.messages(relation));
  protected readonly notices = this.ofRelation(({ domainInfo }) => this.localNotices.preview(domainInfo.id));

  protected readonly apps = computed(() =>
    (this.appList.data() ?? []).filter(({ resource }) => resource !== 'DomainFactionPage'),
  );
  /**
   * Searches the unfiltered app list, so the entry hidden from `apps` can still switch on a
   * counter.
   */
  protected readonly counters = computed(() =>
    COUNTERS.filter((counter) => this.appList.data()?.some(({ resource }) => resource === counter.resource)),
  );
  protected readonly numbers = signal<Record<string, number>>({});

  constructor() {
    effect(() => {
      const counters = this.counters();
      // `untracked` keeps signals that are read while a count starts from becoming dependencies,
      // so only a new list of counters runs the effect again.
      untracked(() => counters.forEach((counter) => void this.count(counter)));
    });
    whenShown(() => {
      this.profile.setProfile({ userId: this.relation()?.domainUserId });
      // A load in progress already brings fresh data, so a second round is skipped. The profile
      // update above still happens each time.
      if (this.appList.loading()) return;
      for (const part of [this.appList, this.messages, this.notices]) void part.reload();
    });
  }

  protected async openRelations(): Promise<void> {
    const member = await this.nav.modal('RelationModalPage', {
      relation: this.relation()?.domainUserId,
      domainData: this.domainData(),
    });
    const chosen = this.domainData().find(({ domainUserId }) => sameId(domainUserId, member));
    // Choosing the relation that is already current changes nothing, so the parts don't load
    // again.
    if (chosen && member !== this.relation()?.domainUserId) this.profile.setCurrentRet(chosen);
  }

  protected async open(page: string): Promise<void> {
    if (!(await this.nav.pushNamed(page))) this.util.presentToast('抱歉：该应用暂时维护中');
  }

  private async count(counter: (typeof COUNTERS)[number]): Promise<void> {
    const number = await this.home.count(counter);
    // An undefined count leaves the earlier number in place. `update` starts from the latest
    // record, so counts that finish at nearly the same time keep each other's entries.
    if (number !== undefined) this.numbers.update((numbers) => ({ ...numbers, [counter.name]: number }));
  }

  private ofRelation<T>(load: (relation: Relation) => Promise<Reply<T>>) {
    // Without a relation, answers with a successful reply that has no data instead of sending a
    // request. Readers must therefore expect `data()` to be undefined even after a successful
    // load.
    return loaded<Relation | null, T | undefined>(this.relation, async (relation) =>
      relation ? load(relation) : { ok: true, data: undefined },
    );
  }
}
