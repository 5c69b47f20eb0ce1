/*
 * Shows the school's police officers and the contacts in education and police, with tabs to switch
 * between the views and between the two sides. Both lists depend on the id of the current relation
 * in the profile. Each time the page is shown, that id is compared with the last one: a new id is
 * stored, which starts the loading, and the same id leads to a reload. Switching tabs requests
 * nothing, it only changes what is filtered and displayed.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { Tabs } from '../../components/page/tabs.component';
import { Contact } from '../../components/rows/contact.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { whenShown } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { AppIcon } from '../../directives/app-icon.directive';
import { DirectoryService } from './directory.service';

// Registers the icon under the name "call", by which an `ion-icon` finds it.
addIcons({ call });

const VIEWS = [{ label: '警务公示牌' }, { label: '校警联动' }];
const SIDES = [
  { label: '教育', type: 'education' },
  { label: '公安', type: 'police' },
];

/** The third tab of `TabsPage`: the school's police officers, and contacts in education and police. */
@Component({
  selector: 'app-contacts-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppIcon, Contact, IonContent, IonIcon, LoadStateComponent, Tabs],
  templateUrl: './contacts.page.html',
  styleUrl: './contacts.page.css',
})
export class ContactsPage {
  private readonly directory = inject(DirectoryService);
  private readonly profile = inject(ProfileService);
  protected readonly calls = inject(PhoneCallService);

  protected readonly views = VIEWS;
  protected readonly sides = SIDES;
  protected readonly view = signal(VIEWS[0]!);
  protected readonly side = signal(SIDES[0]!);
  private readonly content = viewChild.required(IonContent);

  /** The id of the relation whose lists are shown. A new id clears the lists immediately. */
  private readonly relation = signal<string | undefined>(undefined);
  protected readonly officers = loaded(this.relation, (id) =>
    this.loadForRelation(id, () => this.directory.officers()),
  );
  protected readonly linkage = loaded(this.relation, (id) => this.loadForRelation(id, () => this.directory.linkage()));
  /**
   * Filters the loaded list by the chosen side, ignoring case: a type "POLICE" belongs to the side
   * `police`. A unit without a type becomes an empty string, which contains neither word, so it
   * appears on neither side.
   */
  protected readonly units = computed(() =>
    (this.linkage.data() ?? []).filter(({ type = '' }) => type.toLowerCase().includes(this.side().type)),
  );

  constructor() {
    // Returns after `set`, because the lists already follow `relation` and a reload on top would
    // ask twice. Without a relation, both ids are undefined and count as equal, so the reload runs
    // but yields empty lists.
    whenShown(() => {
      const relation = this.profile.currentRet()?.id;
      if (relation !== this.relation()) return this.relation.set(relation);
      void this.officers.reload();
      void this.linkage.reload();
    });
    // The two signals are read only to make the effect depend on them. Without these reads, a
    // change of tab would keep the old scroll position.
    effect(() => {
      this.view();
      this.side();
      void this.content().scrollToTop();
    });
  }

  /**
   * Puts each duty on its own line: "巡逻；值班" becomes two lines. A missing text gives an empty
   * string.
   */
  protected dutiesOf(duties = ''): string {
    return duties.replaceAll('；', '\n');
  }

  /**
   * Without a relation, it answers with a successful empty list and sends no request. The id
   * itself is not passed to `ask`; it only decides whether to ask.
   */
  private async loadForRelation<T>(relation: string | undefined, ask: () => Promise<Reply<T[]>>): Promise<Reply<T[]>> {
    return relation ? ask() : { ok: true, data: [] };
  }
}
