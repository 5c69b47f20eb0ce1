/*
 * Holds the state of a list's search and draws its fields. `createSearch` keeps the typed text,
 * year and type as signals, and a page passes the result both to its list, as the query, and to
 * `SafetySearch`, which edits it. Edits alone don't start a search: typed text waits until it is
 * entered, while choosing a year or type begins a search at once.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal, untracked } from '@angular/core';
import type { Option } from '../../components/fields/field';
import { SearchField, searchFor } from '../../components/lists/search-field.component';
import { loaded } from '../../components/page/loaded';
import { UtilService } from '../../core/dialogs/util.service';
import type { SafetyKind } from './safety-kind';
import { SafetyRecordService, type Search } from './safety-record.service';

/**
 * Offered before the kind's own types, so that a chosen type can be undone.
 */
const ALL: Option = { id: '', name: '全部' };
/**
 * Counts the current year: in 2026, the choices run from 2026 down to 2021.
 */
const YEARS = 6;

/**
 * Uses `inject`, so it must be called in an injection context, such as a page's field initialiser.
 * Each call creates separate state. `kind` is a function because the page's input isn't set yet at
 * that moment.
 */
export function createSearch(kind: () => SafetyKind) {
  const records = inject(SafetyRecordService);
  const util = inject(UtilService);
  const searchText = signal('');
  const year = signal(new Date().getFullYear());
  const type = signal(ALL);
  // For a kind without `typesPath`, the service answers with an empty list and sends no request.
  const types = loaded(kind, (kind) => records.types(kind));

  const entered = (): Search => ({ year: year(), searchText: searchText(), type: type().id });
  // Until the first search begins, `submitted` gives undefined and `query` falls back to the year
  // alone. That year is read untracked, so setting it doesn't change the query before `begin`
  // runs.
  const { count: searches, begin, query: submitted } = searchFor(entered);

  return {
    searchText,
    year: year.asReadonly(),
    searches,
    entered,
    begin,
    /** Before the first search: all records of the current year. */
    query: () => submitted() ?? { year: untracked(year) },
    typeName: computed(() => (type().id ? type().name : '全部分类')),
    /** Empty until the user starts a search. */
    highlighted: computed(() => (searches() ? searchText() : '')),

    async chooseYear(): Promise<void> {
      const years = Array.from({ length: YEARS }, (_, ago) => new Date().getFullYear() - ago);
      const choices = years.map((value) => ({ text: `${value}年`, value, chosen: value === year() }));
      const chosen = await util.choose('', choices);
      if (!chosen) return;
      // Must precede `begin`, so that the search starts with the new year. A dialog closed without
      // a choice leaves both the year and the list as they are.
      year.set(chosen);
      begin();
    },

    async chooseType(): Promise<void> {
      // Waits for the types if they are still loading; without them no dialog opens.
      const offered = await types.waitForData();
      if (!offered) return;
      // The current choice is recognised by its id, so it stays marked even if the types are
      // loaded again as new objects.
      const choices = [ALL, ...offered].map((value) => {
        return { text: value.name ?? '', value, chosen: value.id === type().id };
      });
      const chosen = await util.choose('', choices);
      // The values are whole options, so choosing `ALL` gives an object and isn't mistaken for a
      // dismissed dialog.
      if (!chosen) return;
      type.set(chosen);
      begin();
    },
  };
}

/** The search fields in the header of a list. Further buttons can be added as content. */
@Component({
  selector: 'app-safety-search',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SearchField],
  template: `
    @let search = of();
    <app-search-field [placeholder]="placeholder()" [(text)]="search.searchText" (entered)="search.begin()" />
    <div>
      <button class="link dropdown" (click)="search.chooseYear()">{{ search.year() }}年</button>
      @if (hasTypes()) {
        <button class="link dropdown type" (click)="search.chooseType()">
          <span class="cut">{{ search.typeName() }}</span>
        </button>
      }
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: flex;
      gap: 4px;
      padding: 0 var(--edge);
    }
    button {
      white-space: nowrap;
    }
    .type {
      min-width: 0;
    }
  `,
})
export class SafetySearch {
  /**
   * Shared with the page, not copied: typing writes directly into its `searchText`.
   */
  readonly of = input.required<ReturnType<typeof createSearch>>();
  readonly placeholder = input('搜索');
  /**
   * The pages set this from `typesPath`, so the type button appears only for kinds that have
   * types.
   */
  readonly hasTypes = input(false);
}
