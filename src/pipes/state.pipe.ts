import { Pipe, PipeTransform } from '@angular/core';
import { Constants } from '../core/texts/state-labels';

/** The label of a code; a code without one shows nothing. */
@Pipe({ name: 'state' })
export class StatePipe implements PipeTransform {
  transform(value: string | null | undefined): string | undefined {
    return Constants[value ?? ''];
  }
}
