/*
 * Lays out labelled values in a two-column grid, where labels take the width they need and values
 * the rest. A value longer than 60 characters gets a whole row below its label. Line breaks in a
 * value are kept, and a colour such as `red` becomes `var(--red)`.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { Colour } from './coloured-text.component';

/** Lines without a value are not shown. */
export type Line = readonly [name: string, value: string | null | undefined, colour?: Colour];

/** The details of a record as a list of labels and values. */
@Component({
  selector: 'app-lines',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <dl>
      @for (line of lines(); track line[0]) {
        @if (line[1]) {
          <dt>{{ line[0] }}:</dt>
          <dd [class.long]="line[1].length > 60" [style.color]="line[2] && 'var(--' + line[2] + ')'">{{ line[1] }}</dd>
        }
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      /* A phone number fits beside the longest label. */
      grid-template-columns: auto minmax(11.5ch, 1fr);
      gap: 8px var(--gap);
      margin: 0;
    }
    dt {
      color: var(--text-soft);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    .long {
      grid-column: 1 / -1;
    }
  `,
})
export class Lines {
  /**
   * An empty string is left out just like null. Names serve as track keys, so they should differ
   * within a list.
   */
  readonly lines = input.required<readonly Line[]>();
}
