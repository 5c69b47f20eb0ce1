import { ChangeDetectionStrategy, Component } from '@angular/core';

/** A spoken message. */
@Component({
  selector: 'app-broadcast-talk',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
})
export class BroadcastTalk {}
