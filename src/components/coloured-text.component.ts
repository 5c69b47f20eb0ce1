import { ChangeDetectionStrategy, Component, input } from '@angular/core';

export type Colour = 'blue' | 'red' | 'orange' | 'green';

/** A part of a text; without a colour it has that of its surroundings. */
export interface Piece {
  text: string;
  colour?: Colour;
}

/** A text in which a word stands out wherever it occurs. */
export function marked(text = '', word: string, colour: Colour): Piece[] {
  if (!word) return [{ text }];
  const between = text.split(word).map((part): Piece => ({ text: part }));
  return between.flatMap((part, index) => (index ? [{ text: word, colour }, part] : [part])).filter(({ text }) => text);
}

/** Words in another colour: `<app-coloured-text [pieces]="marked(title, found, 'blue')" />`. */
@Component({
  selector: 'app-coloured-text',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `@for (piece of pieces(); track $index) {
    <span [style.color]="piece.colour && 'var(--' + piece.colour + ')'">{{ piece.text }}</span>
  }`,
})
export class ColouredText {
  readonly pieces = input.required<readonly Piece[]>();
}
