import { ChangeDetectionStrategy, Component, input } from '@angular/core';

export type Colour = 'blue' | 'red' | 'orange' | 'green';

/** A part of a text. Without `colour`, the part has the colour of the surrounding text. */
export interface Piece {
  text: string;
  colour?: Colour;
}

/** Splits a text so that every occurrence of `word` gets the colour. */
export function colourWord(text = '', word: string, colour: Colour): Piece[] {
  if (!word) return [{ text }];
  const between = text.split(word).map((part): Piece => ({ text: part }));
  return between.flatMap((part, index) => (index ? [{ text: word, colour }, part] : [part])).filter(({ text }) => text);
}

/** A text with coloured parts: `<app-coloured-text [pieces]="colourWord(title, word, 'blue')" />`. */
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
