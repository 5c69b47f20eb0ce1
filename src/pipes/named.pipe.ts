import { Pipe, type PipeTransform } from '@angular/core';
import { NAMELESS } from '../core/texts/texts';

/** Replaces a missing name with "未命名", so that the user can read and tap it. */
@Pipe({ name: 'named' })
export class NamedPipe implements PipeTransform {
  transform(name: string | null | undefined): string {
    return name || NAMELESS;
  }
}
