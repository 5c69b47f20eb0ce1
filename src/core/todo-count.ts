import { Injectable, signal } from '@angular/core';

/** How many open to-dos the user has, as the to-do tab last counted them. */
@Injectable({ providedIn: 'root' })
export class TodoCount {
  readonly total = signal(0);
}
