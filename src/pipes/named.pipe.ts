import { Pipe, type PipeTransform } from '@angular/core';
import { NAMELESS } from '../core/texts/texts';

/** A name to read or to tap on, also where nobody has entered one. */
@Pipe({ name: 'named' })
export class NamedPipe implements PipeTransform {
  transform(name: string | null | undefined): string {
    return name || NAMELESS;
  }
}
