import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { marked, type Piece } from '../../components/coloured-text.component';
import type { Offered } from '../../components/fields/field';
import { loaded } from '../../components/loaded';
import { SearchField } from '../../components/search-field.component';
import { UtilService } from '../../core/util.service';
import type { SafetyKind } from './safety-kind';
import { SafetyRecordService, type Search } from './safety-record.service';

const ALL: Offered = { id: '', name: '全部' };
const YEARS = 6;

/** What is looked for in a list: words, a year and, where a kind has types, one of them. */
export function searching(kind: () => SafetyKind) {
  const records = inject(SafetyRecordService);
  const util = inject(UtilService);
  const present = new Date().getFullYear();
  const words = signal('');
  const year = signal(present);
  const type = signal(ALL);
  /** What the list shows: at first all of the present year. Each search is a new one, even for the same. */
  const sought = signal<Search>({ year: present });
  const types = loaded(kind, (kind) => records.types(kind));

  const entered = (): Search => ({ year: year(), words: words(), type: type().id });
  const begin = () => sought.set(entered());

  return {
    ...{ words, year: year.asReadonly(), type: type.asReadonly(), sought: sought.asReadonly() },
    ...{ entered, begin },
    /** A title in which the words stand out, once they were searched for. */
    mark: (title?: string): Piece[] => marked(title, sought().words === undefined ? '' : words(), 'blue'),

    async chooseYear(): Promise<void> {
      const years = Array.from({ length: YEARS }, (_, ago) => ({ text: `${present - ago}年`, value: present - ago }));
      const chosen = await util.choose('', years);
      if (!chosen) return;
      year.set(chosen);
      begin();
    },

    async chooseType(): Promise<void> {
      if (types.message()) await types.reload();
      if (types.message()) return util.presentToast(types.message());
      const choices = [ALL, ...(types.data() ?? [])].map((value) => ({ text: value.name ?? '', value }));
      const chosen = await util.choose('', choices);
      if (!chosen) return;
      type.set(chosen);
      begin();
    },
  };
}

/** In the head of a list; what stands inside is done with what is found. */
@Component({
  selector: 'app-safety-search',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SearchField],
  template: `
    @let search = of();
    <app-search-field [placeholder]="placeholder()" [(text)]="search.words" (entered)="search.begin()" />
    <div>
      <button class="link opens" (click)="search.chooseYear()">{{ search.year() }}年</button>
      @if (typed()) {
        <button class="link opens cut" (click)="search.chooseType()">
          {{ search.type().id ? search.type().name : '工作分类' }}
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
    .opens::after {
      content: '';
      display: inline-block;
      margin-inline-start: 6px;
      border: solid transparent;
      border-width: 5px 4px 0;
      border-top-color: currentColor;
      vertical-align: middle;
    }
  `,
})
export class SafetySearch {
  readonly of = input.required<ReturnType<typeof searching>>();
  readonly placeholder = input('搜索');
  readonly typed = input(false);
}
