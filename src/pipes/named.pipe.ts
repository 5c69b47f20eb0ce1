import { Pipe, type PipeTransform } from '@angular/core';
import { NAMELESS } from '../core/texts/texts';

/** Shows "未命名" if a name is missing, so that users still see what they can tap. */
@Pipe({ name: 'named' })
export class NamedPipe implements PipeTransform {
  transform(name: string | null | undefined): string {
    return name || NAMELESS;
  }
}
