/*
 * Lays out the name, creation date and length of a piece, and colours the name while the piece is
 * on air. It holds no state: the values come from the inputs and are formatted in the template.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { mToMs } from '../../core/texts/times';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Piece } from './broadcast.service';
import { lengthText, shortName } from './texts';

@Component({
  selector: 'app-piece-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, NamedPipe],
  template: `
    <span class="cut name" [class.on]="onAir()">{{ nameOf(piece().name) | named }}</span>
    <span class="soft small day">{{ ms(piece().createTime) | date: 'yyyy/MM/dd' }}</span>
    <span class="soft small">{{ lengthOf(piece().length) }}</span>
  `,
  styles: `
    .name {
      display: block;
    }
    .day:not(:empty) {
      margin-inline-end: var(--edge);
    }
    .on {
      color: var(--blue);
      font-weight: 600;
    }
  `,
  host: { class: 'grow' },
})
export class PieceFacts {
  readonly piece = input.required<Piece>();
  /**
   * Optional, so a list that has no notion of playing, such as the recordings editor, can leave it
   * out.
   */
  readonly onAir = input(false);
  protected readonly nameOf = shortName;
  /**
   * Gives an empty text for a missing or negative length, so that the span stays blank.
   */
  protected readonly lengthOf = lengthText;
  protected readonly ms = mToMs;
}
