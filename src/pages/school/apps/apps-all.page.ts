/*
 * Shows apps in groups with tabs, along with the member's favourites and recently used apps. The
 * category tree is the source: the groups and the available ids derive from it, and favourites and
 * recent apps outside it are hidden. In edit mode, taps and drags change `commUsed`, and nothing
 * is stored until `saveEdit` runs. Tabs and scrolling are linked through the positions of the
 * group boxes on the screen.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ellipsisHorizontal } from 'ionicons/icons';
import { AppGrid } from '../../../components/lists/app-grid.component';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Tabs } from '../../../components/page/tabs.component';
import { UtilService } from '../../../core/dialogs/util.service';
import {
  createRecentlyApp,
  createRecentlyList,
  recentApps,
  type RecentApp,
  type RoleApp,
  type RoleAppCategory,
} from '../../../core/features/role-apps';
import { NavService } from '../../../core/navigation/nav.service';
import { whenShown } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { AllApps, appGroups, commonApps, storeCommonApps, type AppGroup } from './all-apps';

addIcons({ ellipsisHorizontal });

const MAX_FAVOURITES = 15;
const MAX_RECENT = 4;

@Component({
  selector: 'app-apps-all-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppGrid, IonContent, IonIcon, LoadStateComponent, PageHeader, Tabs],
  templateUrl: './apps-all.page.html',
  styleUrl: './apps-all.page.css',
})
export class AppsAllPage {
  /** The app categories. By default, the page loads them. */
  readonly data = input<RoleAppCategory[]>();

  private readonly allApps = inject(AllApps);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  private readonly member = computed(() => this.profile.currentRet()?.domainUserId);

  /**
   * Categories from the input win over a request. Without them and without a relation, the tree is
   * empty and no request is sent.
   */
  protected readonly tree = loaded(
    () => ({ data: this.data(), relation: this.profile.currentRet()?.id }),
    async ({ data, relation }) => (data || !relation ? { ok: true, data: data ?? [] } : this.allApps.load(relation)),
  );
  protected readonly groups = computed(() => appGroups(this.tree.data() ?? []));
  private readonly availableIds = computed(
    () => new Set(this.groups().flatMap(({ apps }) => apps.map(({ id }) => id))),
  );

  /**
   * While this is true, `goToApp` changes the favourites instead of opening an app.
   */
  protected readonly isEdit = signal(false);
  /** The favourites, including changes that aren't stored yet. */
  protected readonly commUsed = linkedSignal(() =>
    commonApps(this.member()).filter(({ app }) => this.availableIds().has(app.id)),
  );
  /**
   * Undefined means that edit mode is off, which differs from the empty set of an edit without
   * favourites.
   */
  protected readonly markedIds = computed(() =>
    this.isEdit() ? new Set(this.commUsed().map(({ app }) => app.id)) : undefined,
  );
  /**
   * Holds a copy that is read again when the page is shown, because `goToApp` adds a recent app
   * without changing this signal.
   */
  private readonly recent = signal<RecentApp[]>([]);
  /**
   * The cut to four comes last, so hidden apps don't take up a place. `filter` makes a new array,
   * so `sort` leaves the one in the signal alone.
   */
  protected readonly recentUsed = computed(() =>
    this.recent()
      .filter(({ app, userId }) => userId === this.member() && this.availableIds().has(app.id))
      .sort((a, b) => b.createTime - a.createTime)
      .slice(0, MAX_RECENT),
  );

  /** The group whose tab is selected. */
  protected readonly classSelected = linkedSignal(() => this.groups()[0]);
  private readonly strip = viewChild('strip', { read: ElementRef<HTMLElement> });
  private readonly boxes = viewChildren<ElementRef<HTMLElement>>('box');
  private draggedIndex = -1;

  constructor() {
    whenShown(() => this.recent.set(recentApps()));
  }

  protected appsOf(used: RecentApp[]): RoleApp[] {
    return used.map(({ app }) => app);
  }

  protected async goToApp(app: RoleApp): Promise<void> {
    if (this.isEdit()) return this.setComm(app);
    // An app becomes a recent one only after its page was opened.
    if (await this.nav.pushNamed(app.frontUrl ?? '', { permission: app.permission })) {
      createRecentlyList(createRecentlyApp(app, this.member()));
    } else this.util.presentToast('抱歉：该应用暂时维护中');
  }

  /** Adds an app to the favourites, or removes it. */
  protected setComm(app: RoleApp): void {
    const used = this.commUsed();
    // A shorter list means that the app was a favourite. This is tested before the limit, so
    // removing still works with 15 favourites.
    const others = used.filter((one) => one.app.id !== app.id);
    if (others.length < used.length) this.commUsed.set(others);
    else if (used.length < MAX_FAVOURITES) this.commUsed.set([...used, createRecentlyApp(app, this.member())]);
    else this.util.presentToast(`最多可选择${MAX_FAVOURITES}个应用`);
  }

  protected saveEdit(): void {
    storeCommonApps(this.commUsed(), this.member());
    this.isEdit.set(false);
  }

  /** Moves the dragged favourite to the position under the finger. */
  protected drag({ type, buttons, currentTarget, clientX, clientY }: PointerEvent): void {
    // A touch stays bound to the element where it began, so the tile under the finger has to be
    // found by its position.
    const under = document.elementFromPoint(clientX, clientY);
    const place = [...(currentTarget as HTMLElement).children].findIndex((tile) => tile.contains(under));
    if (type === 'pointerdown') this.draggedIndex = place;
    // Ignores a pointer without a pressed button, a point outside the tiles, a drag that began
    // outside them, and a tile that is already in place.
    if (!buttons || place < 0 || this.draggedIndex < 0 || place === this.draggedIndex) return;
    // A tile's index is used for the list too, so the tiles must have the order of `commUsed`.
    const moved = this.commUsed()[this.draggedIndex]!;
    // Removing before inserting makes the app end at `place` in both directions: moving A from 0
    // to 2 turns [A, B, C, D] into [B, C, D] and then [B, C, A, D].
    this.commUsed.update((used) => used.toSpliced(this.draggedIndex, 1).toSpliced(place, 0, moved));
    this.draggedIndex = place;
  }

  /** Scrolls to a group. `followScroll` then selects its tab. */
  protected changeClass(group: AppGroup): void {
    this.boxes()[this.groups().indexOf(group)]?.nativeElement.scrollIntoView({ behavior: 'smooth' });
  }

  /** Selects and centres the tab of the group that is now at the top. */
  protected followScroll(): void {
    const strip = this.strip()?.nativeElement;
    if (!strip) return;
    const edge = strip.getBoundingClientRect().bottom + 20;
    // Picks the last box that begins at or above the edge: with an edge of 120 and tops of -300,
    // 80 and 500, the index is 1. If no box does, the index is -1 and no tab is found.
    const index = this.boxes().findLastIndex(({ nativeElement }) => nativeElement.getBoundingClientRect().top <= edge);
    const tab = strip.children[index] as HTMLElement | undefined;
    if (!tab) return;
    this.classSelected.set(this.groups()[index]);
    // A tab 60 wide at 300 in a strip 200 wide scrolls to 300 - 70 = 230.
    strip.scrollTo({ left: tab.offsetLeft - (strip.clientWidth - tab.clientWidth) / 2 });
  }
}
