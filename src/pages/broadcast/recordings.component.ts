import { ChangeDetectionStrategy, Component } from '@angular/core';

/** The school’s recordings. */
@Component({
  selector: 'app-broadcast-recordings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
})
export class BroadcastRecordings {}
