/*
 * Lists the directory categories that the user may read, each as a button that opens the search
 * page of that category. The permitted categories drive an effect that requests one count for each
 * of them. The replies arrive independently and are merged into one map, from which each button
 * takes its label and its disabled state.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { briefcase, people, peopleCircle, school } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { CATEGORIES, NO_RIGHT } from './categories';
import type { Category } from './category';
import { DirectoryService } from './directory.service';

// An ion-icon finds these by name, so the icon name of a category has to be registered before its
// button can show it.
addIcons({ briefcase, people, peopleCircle, school });

/** The categories of the directory that the user may read, with the number of entries in each. */
@Component({
  selector: 'app-school-person-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, PageHeader],
  template: `
    <ion-header heading="学校人员信息" />
    <ion-content>
      @for (category of categories(); track category) {
        @let count = counts().get(category);
        <button class="card row" [class.opens]="count !== 0" [disabled]="count === 0" (click)="open(category)">
          <ion-icon [name]="category.icon" aria-hidden="true" />
          <span class="grow">
            <strong>{{ category.title }}</strong>
            <span class="soft">{{ category.countLabel }}{{ count === undefined ? '' : count + category.unit }}</span>
          </span>
          @if (count !== 0) {
            <span class="query">查询</span>
          }
        </button>
      } @empty {
        <p class="empty">{{ noRight }}</p>
      }
    </ion-content>
  `,
  styles: `
    .card {
      width: calc(100% - 2 * var(--edge));
      min-height: 84px;
      border-radius: var(--round);
    }
    .card:disabled {
      background: var(--surface);
    }
    ion-icon {
      flex: none;
      padding: 12px;
      border-radius: 12px;
      background: var(--blue-soft);
      color: var(--blue);
      font-size: 26px;
    }
    strong {
      display: block;
      font-size: var(--large);
    }
    .query {
      color: var(--blue);
    }
    .opens::after {
      margin-inline-start: -4px;
    }
  `,
})
export class SchoolPersonPage {
  private readonly directory = inject(DirectoryService);
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly noRight = NO_RIGHT;
  /**
   * Filtering keeps the order of CATEGORIES. An empty result makes the template show the text
   * about missing rights.
   */
  protected readonly categories = computed(() =>
    CATEGORIES.filter(({ permission }) => this.profile.checkPermission(permission)),
  );
  /** Contains only categories whose count is known. A count of 0 disables the category's button. */
  protected readonly counts = signal<ReadonlyMap<Category, number>>(new Map());

  constructor() {
    // Only categories() is tracked. Signals that count or the service read before their first
    // await would otherwise become dependencies too, and their changes would request all counts
    // again. The calls are not awaited, so the requests run side by side.
    effect(() => {
      const categories = this.categories();
      untracked(() => categories.forEach((category) => void this.count(category)));
    });
    // The names have to be built as in open, or other pages than the ones behind the buttons would
    // be preloaded.
    preloadPages(() => this.categories().map(({ page }) => `${page}SearchSpecifiedPage`));
  }

  protected open({ page }: Category): void {
    void this.nav.push(`${page}SearchSpecifiedPage`);
  }

  /**
   * Ends in one of three ways. A number is stored, a successful reply without a number leaves the
   * button enabled and without a count, and a failure shows its message unless the reply was
   * refused.
   */
  private async count(category: Category): Promise<void> {
    const reply = await this.directory.count(category);
    // The page may have been closed during the request. Without this check, a late failure would
    // show its toast on top of another page.
    if (!this.page.isOpen()) return;
    const count = reply.ok ? reply.data : undefined;
    // The map is copied because a signal compares by reference and would not notice a change
    // inside the same map. Using update starts from the latest map, so replies that arrive in any
    // order keep each other's counts.
    if (count !== undefined) this.counts.update((counts) => new Map(counts).set(category, count));
    else if (!reply.ok && !reply.refused) this.util.presentToast(reply.message);
  }
}
