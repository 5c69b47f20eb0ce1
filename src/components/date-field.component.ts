import { formatDate } from '@angular/common';
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, model, signal } from '@angular/core';
import { idle } from '../core/device/idle';
import type { PickerTime } from '../core/texts/times';

const KINDS = {
  date: { length: 10, rest: 'T00:00:00.000Z', format: 'yyyy-MM-dd' },
  month: { length: 7, rest: '-01T00:00:00.000Z', format: 'yyyy-MM' },
  'datetime-local': { length: 16, rest: ':00.000Z', format: 'yyyy-MM-dd HH:mm' },
  // a time of day has no date to be written with
  time: { length: 5, rest: '', format: '' },
};

/**
 * A day, a month or a day with its time, chosen with the phone's own picker. The value is the wall clock as it was
 * picked, written like a time in UTC; empty for none. A time of day alone is "HH:mm". In a row that `opens`, a tap
 * anywhere on the row opens the picker.
 */
@Component({
  selector: 'app-date-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span [class.soft]="!value()">{{ shown() }}</span>
    @if (drawn()) {
      <input
        #field
        [type]="kind()"
        [attr.aria-label]="label() || placeholder()"
        [value]="digits(value())"
        [min]="digits(min())"
        [max]="digits(max())"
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
    /* In focus, the frame keeps clear of the text. A field that is a row itself has the row's distances. */
    :host(:not(.row)) {
      min-height: 44px;
      margin-inline: -8px;
      padding-inline: 8px;
    }
    /* The field itself lies unseen over the text, so that every phone shows the same digits. */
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
  /** How the chosen time is written, as for the date pipe. */
  readonly format = input('');
  readonly min = input<PickerTime>('');
  readonly max = input<PickerTime>('');
  /** Something always stands here: the picker's own button for none changes nothing. */
  readonly needed = input(false, { transform: booleanAttribute });

  /** A phone takes long to make such a field, so the page is drawn first. */
  protected readonly drawn = signal(false);
  protected readonly shown = computed(() => {
    const format = this.format() || KINDS[this.kind()].format;
    if (!this.value()) return this.placeholder();
    return format ? formatDate(this.value(), format, 'en', 'UTC') : this.value();
  });

  constructor() {
    void idle(500).then(() => this.drawn.set(true));
  }

  protected digits(time: PickerTime): string {
    return time.slice(0, KINDS[this.kind()].length);
  }

  protected pick(field: HTMLInputElement): void {
    const { rangeOverflow, rangeUnderflow } = field.validity;
    // An iPhone's picker offers days out of range too.
    const refused = rangeOverflow || rangeUnderflow || (!field.value && this.needed());
    if (refused) field.value = this.digits(this.value());
    else this.value.set(field.value && field.value + KINDS[this.kind()].rest);
  }

  /** A tap anywhere on the text opens the picker, not only one on the browser's small icon. */
  protected open(field: HTMLInputElement): void {
    try {
      field.showPicker();
    } catch {
      // An old web view opens it by itself.
    }
  }
}
