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
 * picked, written like a time in UTC; empty for none. A time of day alone is "HH:mm".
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
      min-height: 44px;
      white-space: nowrap;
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
    :host:focus-within {
      outline: 2px solid var(--blue);
      border-radius: 6px;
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
    if (!field.value && this.needed()) field.value = this.digits(this.value());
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
