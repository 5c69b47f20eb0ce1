/*
 * Turns a paged list of members into one sorted list with a heading for each initial. All pages
 * are fetched first to last, then the rows pass through sorting, filtering by the search text and
 * grouping; the letters of the index come from the same groups, so each has a heading to scroll
 * to. Ticks live in `selection`, whose ids and names are parallel arrays and must change together.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  model,
  signal,
  untracked,
} from '@angular/core';
import pinyin from 'tiny-pinyin';
import { TEXT_SCALE } from '../../core/device/text-size';
import { groupBy } from '../../core/texts/group-by';
import { NAMELESS, sameId } from '../../core/texts/texts';
import { RowOf } from '../../directives/row-of.directive';
import type { PagedList } from '../lists/paged-list';
import { RowWindow } from '../lists/row-window.component';
import { SearchField } from '../lists/search-field.component';
import { LoadStateComponent } from '../page/load-state.component';

/** A member of a school who can be chosen in a person picker. */
export interface DomainUser {
  id: string;
  name: string;
  organization?: { name?: string };
  positionName?: string;
}

/** `names` has the same order as `ids`. */
export interface PersonSelection {
  ids: string[];
  names: string[];
}

/** The persons that are chosen initially; {} for nobody. */
export type Preselection = PersonSelection | { id: string; name: string }[] | { ids?: undefined };

/**
 * Brings the accepted forms into one shape. The arrays are copied, so the caller's object isn't
 * shared; undefined and {} both give an empty selection.
 */
export function toSelection(chosen: Preselection | undefined): PersonSelection {
  if (Array.isArray(chosen)) return { ids: chosen.map(({ id }) => id), names: chosen.map(({ name }) => name) };
  return chosen?.ids ? { ids: [...chosen.ids], names: [...chosen.names] } : { ids: [], names: [] };
}

/**
 * Height of headings and persons alike, before text scaling. `goTo` calculates positions from it,
 * so rows of another height would make it miss.
 */
const ROW_HEIGHT = 60;
/** Heading above names without an initial, such as names that begin with a digit. */
const OTHERS = '其它';
/**
 * With `numeric`, a name ending in 2 comes before one ending in 10.
 */
const BY_SOUND = new Intl.Collator('zh', { numeric: true });

/** Initials of characters that sound different in surnames. */
const SURNAMES: Record<string, string> = {
  单: 'S',
  仇: 'Q',
  解: 'X',
  查: 'Z',
  曾: 'Z',
  区: 'O',
  朴: 'P',
  尉: 'Y',
  盖: 'G',
  覃: 'Q',
  冼: 'X',
  乐: 'Y',
  翟: 'Z',
  种: 'C',
  缪: 'M',
  召: 'S',
};

/**
 * The surname table goes first: 曾 gives Z from there, while 张 becomes "ZHANG" and gives Z by its
 * sound. A digit or an empty name gives `OTHERS`.
 */
function initialOf(name: string): string {
  const first = name.trim()[0] ?? '';
  const letter = SURNAMES[first] ?? pinyin.convertToPinyin(first)[0]?.toUpperCase() ?? '';
  return /[A-Z]/.test(letter) ? letter : OTHERS;
}

type Row = { letter: string } | { person: DomainUser };

/** A list of members with checkboxes, a search field and an index of initials. */
@Component({
  selector: 'app-person-picker',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadStateComponent, RowOf, RowWindow, SearchField],
  templateUrl: './person-picker.component.html',
  styleUrl: './person-picker.component.css',
})
export class PersonPicker {
  readonly persons = input.required<PagedList<DomainUser>>();
  readonly selection = model.required<PersonSelection>();
  readonly disabledIds = input<ReadonlySet<string>>(new Set());

  protected readonly height = ROW_HEIGHT;
  protected readonly text = signal('');
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly ids = computed(() => new Set(this.selection().ids.map(String)));

  private readonly sorted = computed(() =>
    this.persons()
      .rows()
      .map((person) => ({ ...person, name: person.name || NAMELESS }))
      .sort((a, b) => BY_SOUND.compare(a.name, b.name)),
  );
  private readonly groups = computed(() => {
    // Becomes empty for text of only spaces, which then filters nothing.
    const text = this.text().trim() && this.text().toLowerCase();
    const shown = this.sorted().filter(({ name }) => !text || name.toLowerCase().includes(text));
    const groups = groupBy(shown, ({ name }) => initialOf(name));
    // Headings are in alphabetical order, with `OTHERS` after Z.
    return [...groups].sort(([a], [b]) => (a === OTHERS ? 1 : b === OTHERS ? -1 : a.localeCompare(b)));
  });
  protected readonly letters = computed(() => this.groups().map(([letter]) => letter));
  protected readonly rows = computed<Row[]>(() =>
    this.groups().flatMap(([letter, persons]) => [{ letter }, ...persons.map((person) => ({ person }))]),
  );

  constructor() {
    // Loads all pages, because the search and the initials need all persons.
    effect(() => {
      // Each finished page changes `loading` and runs this again, until `next` finds the list
      // complete and does nothing. A failure sets `message`, which stops the chain instead of
      // repeating the failing request endlessly. `untracked` keeps signals read inside `next` from
      // triggering it.
      const { loading, message, next } = this.persons();
      if (!loading() && !message()) untracked(() => void next());
    });
  }

  protected isChecked({ id }: DomainUser): boolean {
    return this.ids().has(`${id}`);
  }

  protected toggle({ id, name }: DomainUser): void {
    // Removes the id and the name at the same index, or appends both, so the arrays stay aligned.
    this.selection.update(({ ids, names }) => {
      const at = ids.findIndex((one) => sameId(one, id));
      return at < 0
        ? { ids: [...ids, id], names: [...names, name] }
        : { ids: ids.toSpliced(at, 1), names: names.toSpliced(at, 1) };
    });
  }

  /** Scrolls to the initial under the moving finger. */
  protected follow(event: TouchEvent): void {
    const { top, height } = (event.currentTarget as Element).getBoundingClientRect();
    // With 26 letters on a strip 260 pixels high, a finger 55 pixels below its top gives index 5,
    // the sixth letter. A finger above or below the strip finds no letter and is ignored.
    const letter = this.letters()[Math.floor(((event.touches[0]!.clientY - top) / height) * this.letters().length)];
    if (letter) void this.goTo(letter);
  }

  protected async goTo(letter: string): Promise<void> {
    const index = this.rows().findIndex((row) => 'letter' in row && row.letter === letter);
    const rows = this.host.querySelector('app-row-window') as HTMLElement;
    const scroller = await this.host.closest('ion-content')?.getScrollElement();
    // The position is calculated from the row's index: at a scale of 1.5, row 10 begins 10 * 60 *
    // 1.5 = 900 pixels below the start of the list.
    scroller?.scrollTo({ top: rows.offsetTop + index * ROW_HEIGHT * TEXT_SCALE });
  }
}
