import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { LoadState } from './loaded';

/** Shown while there is no data: a loading text, an error with a retry button, or the text `empty`. */
@Component({
  selector: 'app-load-state',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (of()?.loading()) {
      <p>加载中...</p>
    } @else if (of()?.message()) {
      <p role="alert">{{ of()?.message() }}</p>
      <button class="second" (click)="of()?.reload()">重新加载</button>
    } @else {
      <p>{{ empty() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 64px var(--edge);
      color: var(--text-soft);
      text-align: center;
      white-space: pre-line;
    }
    button {
      width: auto;
      margin-top: var(--edge);
    }
  `,
})
export class LoadStateComponent {
  /** The load whose state is shown. If `of` isn't set, `empty` is shown. */
  readonly of = input<LoadState>();
  readonly empty = input('没有数据');
}
