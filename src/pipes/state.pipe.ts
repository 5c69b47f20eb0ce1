import { Pipe, PipeTransform } from '@angular/core';
import { Constants } from '../core/texts/state-labels';

/** Returns the label of a code such as "CREATED", or undefined if the code is unknown. */
@Pipe({ name: 'state' })
export class StatePipe implements PipeTransform {
  transform(value: string | null | undefined): string | undefined {
    return Constants[value ?? ''];
  }
}
