/*
 * Lists either safety regulations or contingency plans, whichever `kind` names. The entry in
 * `KINDS` supplies the heading, the icon, the required right, the fields to show in a row and the
 * page that a tap opens. `list` checks the right and then fetches pages from the service method
 * for that kind.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { documentText, warning } from 'ionicons/icons';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Avatar } from '../../components/rows/avatar.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { mToMs } from '../../core/texts/times';
import { RowOf } from '../../directives/row-of.directive';
import { NamedPipe } from '../../pipes/named.pipe';
import { SafetyDocumentService } from './safety-document.service';

/** `title` and `publisher` are names of `SafetyDocument` fields. */
const KINDS = {
  regulations: {
    heading: '安全制度',
    title: 'title',
    publisher: 'unit',
    icon: 'document-text',
    right: 'sdocument:read',
    page: 'SafetyDocumentDetailPage',
  },
  plans: {
    heading: '应急处置预案',
    title: 'name',
    publisher: 'updateBy',
    icon: 'warning',
    right: 'contingen:read',
    page: 'ContingencyPlanDetailPage',
  },
} as const;

// Registers the icons when the module loads, before a row can ask for them. Ionicons also finds
// `documentText` under "document-text", the name used in `KINDS`.
addIcons({ documentText, warning });

@Component({
  selector: 'app-safety-document-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, DatePipe, ListContent, NamedPipe, PageHeader, RowOf],
  template: `
    <ion-header [heading]="config().heading" />
    <ion-content list empty="没有数据" [rowHeight]="88">
      <ng-template [rowOf]="list" let-one>
        <button class="row opens" (click)="nav.push(config().page, { id: one.id })">
          <app-avatar [icon]="config().icon" [src]="one.images" />
          <span class="grow">
            <strong>{{ one[config().title] | named }}</strong>
            <span class="soft small cut">
              {{ one[config().publisher] || '校园发布' }} {{ ms(one.createTime) | date: 'yyyy/MM/dd' }}
            </span>
          </span>
        </button>
      </ng-template>
    </ion-content>
  `,
  styles: `
    .row {
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    app-avatar {
      font-size: 20px;
    }
    /* Shows up to two lines, because titles often differ only at their end. */
    strong {
      display: -webkit-box;
      overflow: hidden;
      line-height: 22px;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
    .cut {
      display: block;
    }
  `,
})
export class SafetyDocumentListPage {
  /**
   * The value is a key of `KINDS` and also the name of a `SafetyDocumentService` method, so a new
   * kind needs both under the same name.
   */
  readonly kind = input.required<keyof typeof KINDS>();

  private readonly documents = inject(SafetyDocumentService);
  private readonly profile = inject(ProfileService);
  protected readonly nav = inject(NavService);

  protected readonly ms = mToMs;
  protected readonly config = computed(() => KINDS[this.kind()]);
  /**
   * Without the right, no request is sent, and the reply counts as a success without data. The
   * right is read in the first function, so it follows the kind.
   */
  protected readonly list = pagedList(
    () => this.profile.checkPermission(this.config().right),
    async (mayRead, page) => (mayRead ? this.documents[this.kind()](page) : { ok: true, data: null }),
    1,
  );

  constructor() {
    closeWhenRefused(this.list);
    // Passes a function because `kind` has no value yet in the constructor, and reading a required
    // input that early throws an error.
    preloadPages(() => [this.config().page]);
  }
}
