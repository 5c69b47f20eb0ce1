/*
 * Takes the place of a recorder: a click sets the two-way bound `audioUrl` to a fixed file name.
 */
import { ChangeDetectionStrategy, Component, model } from '@angular/core';

@Component({
  selector: 'app-audio-record',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<button class="second" (click)="audioUrl.set('x.mp3')">按住说话</button>`,
})
export class AudioRecord {
  readonly audioUrl = model<string | null>(null);
}
