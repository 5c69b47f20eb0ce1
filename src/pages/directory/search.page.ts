/*
 * Searches one category of the directory and lists the matching entries page by page. Title,
 * placeholder, row height, summary and the action on a tap come from the category object, so one
 * page serves different categories. The text of the search field feeds the query of the list, and
 * a missing permission hides the field and replaces the list with an explanation.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input, signal } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { SearchField } from '../../components/lists/search-field.component';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { RowOf } from '../../directives/row-of.directive';
import { NO_RIGHT, categoryOf } from './categories';
import { DirectoryService } from './directory.service';
import { EntryRow } from './entry-row.component';

@Component({
  selector: 'app-directory-search-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EntryRow, ListContent, PageHeader, RowOf, SearchField],
  template: `
    <ion-header [heading]="category().searchTitle">
      @if (mayRead()) {
        <app-search-field below composedOnly [placeholder]="category().placeholder" [(text)]="text" />
      }
    </ion-header>
    <ion-content list [rowHeight]="category().rowHeight" [empty]="mayRead() ? emptyText() : noRight">
      <ng-template [rowOf]="list" let-entry>
        <app-entry-row
          [name]="entry.name"
          [summary]="category().summary(entry)"
          [wraps]="!category().rowHeight"
          (opened)="category().open(nav, entry)"
        />
      </ng-template>
    </ion-content>
  `,
})
export class DirectorySearchPage {
  readonly category = input.required({ transform: categoryOf });
  /**
   * Off by default, and then mayRead is true without asking the profile. With it on, the
   * permission of the category decides.
   */
  readonly checksPermission = input(false, { transform: booleanAttribute });

  private readonly directory = inject(DirectoryService);
  private readonly profile = inject(ProfileService);
  protected readonly nav = inject(NavService);

  protected readonly noRight = NO_RIGHT;
  /**
   * The search field, the query of the list and the text for an empty list all depend on this
   * value, so they change together.
   */
  protected readonly mayRead = computed(
    () => !this.checksPermission() || this.profile.checkPermission(this.category().permission),
  );
  protected readonly text = signal('');
  protected readonly emptyText = computed(() => (this.text() ? `未找到 ${this.text()} 的相关信息` : '没有数据'));
  /**
   * An undefined name stands for a missing permission and is answered without a request. It must
   * stay distinct from an empty text, which is a real search without a name: testing for a falsy
   * name here would leave the list empty until the user types.
   */
  protected readonly list = pagedList(
    () => (this.mayRead() ? this.text() : undefined),
    async (name, page) =>
      name === undefined ? { ok: true, data: null } : this.directory.find(this.category(), name, page),
  );

  constructor() {
    // Passed as a function, because the required input category has no value yet while the
    // constructor runs.
    preloadPages(() => [`${this.category().page}DetailPage`]);
  }
}
