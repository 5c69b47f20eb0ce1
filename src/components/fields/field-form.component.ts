/*
 * Renders a list of fields and writes what the user enters into a `Draft`. The component holds no
 * values itself: each handler gets the signal of its field from `draft().of(field)`. Typed text is
 * cleaned in `takeInput`, while the other handlers wait for a dialog or page and store its result.
 * The draft finds its entries by field object, so the form and the code that checks or sends the
 * draft must use the same objects. After a check, `invalidField` makes the form scroll to the row
 * concerned.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { idle } from '../../core/device/idle';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService, type PageName } from '../../core/navigation/nav.service';
import type { Place } from '../../core/school/equipment.service';
import { NAMELESS, PHONE_EXTRAS, sameId } from '../../core/texts/texts';
import { MediaPickerComponent } from '../media/media-picker.component';
import { LoadStateComponent } from '../page/load-state.component';
import { toSelection } from '../pickers/person-picker.component';
import { AudioRecordComponent } from '../voice/audio-record.component';
import { AreaChecks } from './area-checks.component';
import { AttachmentsField } from './attachments-field.component';
import { Choices, type Choice } from './choices.component';
import { DateField } from './date-field.component';
import { DeviceField } from './device-field.component';
import type { Draft } from './draft';
import type { Field, Option, areas, line, choiceFromPage, persons, phone, topics } from './field';
import { scrollAndHighlight } from './scroll-and-highlight';

type OneOf = Extract<Field, { control: 'choice' }>;

/** The pages that fields open, for preloading. */
const PICKERS: Partial<Record<Field['control'], PageName>> = {
  areas: 'AreaSelectPage',
  persons: 'UserSelectPage',
  topics: 'SafetyTopicSelectPage',
};

/** Characters to remove from the input. */
const UNWANTED = { text: /\n/g, code: /[\s-]/g, tel: PHONE_EXTRAS, decimal: /\s/g, numeric: /\D/g };

const FIELDS_PER_SCREEN = 8;

/** A form for a list of fields (see `field.ts`). The values are kept in `draft`. */
@Component({
  selector: 'app-field-form',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AreaChecks,
    AttachmentsField,
    AudioRecordComponent,
    Choices,
    DateField,
    DeviceField,
    LoadStateComponent,
    MediaPickerComponent,
  ],
  templateUrl: './field-form.component.html',
  styleUrl: './field-form.component.css',
  host: { class: 'card' },
})
export class FieldForm {
  readonly fields = input.required<readonly Field[]>();
  readonly draft = input.required<Draft>();
  readonly heading = input('');
  /** Whether the form begins below the screen and can be rendered later. */
  readonly below = input(false, { transform: booleanAttribute });
  /** The areas for the `device` and `checks` fields. */
  readonly places = input<readonly Place[]>([]);

  /** Whether all fields are rendered. For slow phones, the visible fields are rendered first. */
  private readonly showsAll = signal(false);
  /**
   * Of 20 fields, the first 8 are rendered at once, or none with `below`, and all 20 after
   * `showsAll` is set.
   */
  protected readonly rendered = computed(() =>
    this.showsAll() ? this.fields() : this.fields().slice(0, this.below() ? 0 : FIELDS_PER_SCREEN),
  );

  private readonly nav = inject(NavService);
  protected readonly util = inject(UtilService);

  constructor() {
    void idle(500).then(() => this.showsAll.set(true));
    // Passed as a function, because a required input can't be read yet while the constructor runs.
    preloadPages(() => this.fields().map((field) => ('page' in field ? field.page : PICKERS[field.control])));
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      const invalid = this.draft().invalidField();
      // The draft may hold fields of other forms too, so a form reacts only to its own. A field
      // that is not rendered yet has no row and is skipped.
      const row = invalid && this.fields().includes(invalid) && host.querySelector(`[data-field="${invalid.key}"]`);
      if (row) scrollAndHighlight(row);
    });
  }

  protected labelOf(choices: readonly Choice<string>[], code: string | undefined): string | undefined {
    return choices.find(([one]) => sameId(one, code))?.[1];
  }

  /**
   * Stores the input without unwanted characters. If the input is too long, cuts off the end of the inserted part, as
   * `maxlength` does.
   */
  protected takeInput(field: ReturnType<typeof line | typeof phone>, { target, isComposing }: InputEvent): void {
    const input = target as HTMLTextAreaElement;
    const held = this.draft().of(field);
    // Changing the text now would disturb the input method. `compositionend` calls `takeInput` again.
    if (isComposing) return held.set(input.value);
    const wantedOf = (part: string) => part.replace(UNWANTED[field.keys], '');
    const after = wantedOf(input.value.slice(input.selectionEnd));
    // With a limit of 5, pasting "XY" into "abcd" after "b" gives "abXY" before the cursor and
    // "cd" after it. The first part is cut to 3 characters, and "abXcd" remains. `Math.max`
    // prevents a negative limit, with which `slice` would count from the end.
    const before = wantedOf(input.value.slice(0, input.selectionEnd)).slice(0, Math.max(0, field.max - after.length));
    const wanted = before + after;
    held.set(wanted);
    if (input.value === wanted) return;
    // Written directly, because a binding does not update when the cleaned text equals the text
    // held before.
    input.value = wanted;
    // Assigning a new text moves the cursor to the end, so it is put back behind the inserted
    // part, at 3 in the example.
    input.setSelectionRange(before.length, before.length);
  }

  protected async choose(field: OneOf): Promise<void> {
    const choices = field.choices().map(([value, text]) => ({ text, value }));
    const value = await this.util.choose(field.label, choices);
    // Without a result, the held value stays.
    if (value) this.draft().of(field).set(value);
  }

  protected async selectPerson(field: ReturnType<typeof persons>): Promise<void> {
    // Fetched before the wait, so the result goes into the draft for which the page was opened.
    const held = this.draft().of(field);
    const chosen = await this.nav.modal(field.picker, { type: field.role, checkList: held() });
    if (chosen) held.set(toSelection(chosen));
  }

  protected topicNames(topics: readonly Option[]): string {
    return topics.map(({ name }) => name || NAMELESS).join('、');
  }

  protected async selectTopics(field: ReturnType<typeof topics>): Promise<void> {
    const held = this.draft().of(field);
    const chosen = await this.nav.modal('SafetyTopicSelectPage', { area: held() });
    if (chosen) held.set(chosen);
  }

  protected async selectArea(field: ReturnType<typeof areas>): Promise<void> {
    const held = this.draft().of(field);
    const chosen = await this.nav.modal('AreaSelectPage', { area: [...held()], single: field.single });
    // The page may return one area or a list: `{ id: '3' }` and `[{ id: '3' }]` are both stored as
    // a list of one. Entries without an id are dropped, which can leave an empty list.
    if (chosen) held.set([chosen].flat().filter((area): area is Place => !!area.id));
  }

  protected async selectNamed(field: ReturnType<typeof choiceFromPage>): Promise<void> {
    // The type is only asserted here, so a page used for such a field must return an `Option` or
    // nothing.
    const chosen = (await this.nav.modal(field.page)) as Option | undefined;
    if (chosen) this.draft().of(field).set(chosen);
  }
}
