import { formatDate } from '@angular/common';
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, model, signal } from '@angular/core';
import { idle } from '../../core/device/idle';
import type { PickerTime } from '../../core/texts/times';

/** An input holds the first `length` characters of a `PickerTime`. `pick` appends `suffix` to a picked value. */
const KINDS = {
  date: { length: 10, suffix: 'T00:00:00.000Z', format: 'yyyy-MM-dd' },
  month: { length: 7, suffix: '-01T00:00:00.000Z', format: 'yyyy-MM' },
  'datetime-local': { length: 16, suffix: ':00.000Z', format: 'yyyy-MM-dd HH:mm' },
  // A time of day is shown without a format, because `formatDate` needs a date.
  time: { length: 5, suffix: '', format: '' },
};

/**
 * A field for a date or time, chosen with the phone's own picker. The value is a `PickerTime`, "HH:mm" for a time of
 * day, or empty. In a row with the class `opens`, a tap anywhere opens the picker.
 */
@Component({
  selector: 'app-date-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span [class.soft]="!value()">{{ shown() }}</span>
    @if (rendered()) {
      <input
        #field
        [type]="kind()"
        [attr.aria-label]="label() || placeholder()"
        [value]="toInputValue(value())"
        [min]="toInputValue(min())"
        [max]="toInputValue(max())"
        (change)="pick(field)"
        (click)="open(field)"
      />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: inline-flex;
      align-items: center;
      justify-content: flex-end;
      white-space: nowrap;
    }
    /* Keeps the focus outline away from the text. A field with the class "row" already has space for it. */
    :host(:not(.row)) {
      min-height: 44px;
      margin-inline: -8px;
      padding-inline: 8px;
    }
    /* The input is invisible, because each phone formats dates differently. */
    input {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      border: 0;
      opacity: 0;
    }
  `,
})
export class DateField {
  readonly value = model<PickerTime>('');
  readonly kind = input<keyof typeof KINDS>('date');
  readonly placeholder = input('请选择');
  readonly label = input('');
  /** Format of the shown value, as for the date pipe. */
  readonly format = input('');
  readonly min = input<PickerTime>('');
  readonly max = input<PickerTime>('');
  /** The picker's own button for clearing has no effect on a required field. */
  readonly required = input(false, { transform: booleanAttribute });

  /** Phones create date inputs slowly, so the page is rendered first. */
  protected readonly rendered = signal(false);
  protected readonly shown = computed(() => {
    const format = this.format() || KINDS[this.kind()].format;
    if (!this.value()) return this.placeholder();
    return format ? formatDate(this.value(), format, 'en', 'UTC') : this.value();
  });

  constructor() {
    void idle(500).then(() => this.rendered.set(true));
  }

  protected toInputValue(time: PickerTime): string {
    return time.slice(0, KINDS[this.kind()].length);
  }

  protected pick(field: HTMLInputElement): void {
    const { rangeOverflow, rangeUnderflow } = field.validity;
    // The picker of iPhones also offers dates outside `min` and `max`.
    const refused = rangeOverflow || rangeUnderflow || (!field.value && this.required());
    if (refused) field.value = this.toInputValue(this.value());
    else this.value.set(field.value && field.value + KINDS[this.kind()].suffix);
  }

  /** Opens the picker, because some browsers react only to a tap on a small icon. */
  protected open(field: HTMLInputElement): void {
    try {
      field.showPicker();
    } catch {
      // Phones also open the picker without `showPicker`.
    }
  }
}
