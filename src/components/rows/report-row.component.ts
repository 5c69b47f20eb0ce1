import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MediaDisplayComponent } from '../media/media-display.component';

/** Returns the height of a row in pixels. The name of the school needs one more line. */
export const reportRowHeight = (withSchool: boolean) => (withSchool ? 149 : 128);

/**
 * A list row for a report: its text, first picture and state. Content is shown as further lines. An `app-avatar` in the
 * content replaces the picture.
 */
@Component({
  selector: 'app-report-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MediaDisplayComponent],
  template: `
    <button class="report" (click)="opened.emit()">
      <span class="picture">
        <ng-content select="app-avatar"><app-media-display single [urls]="images()" /></ng-content>
      </span>
      <span class="head">
        <strong class="grow cut">{{ heading() || '无文字描述' }}</strong>
        @if (state()) {
          <span class="tag" [class]="colour()">{{ state() }}</span>
        }
      </span>
      <ng-content />
      <span class="cut" [class.beside]="cancellable()"><ng-content select="time" /></span>
    </button>
    @if (cancellable()) {
      <button class="link" (click)="cancelled.emit()">撤销上报</button>
    }
  `,
  styleUrl: './report-row.component.css',
})
export class ReportRow {
  readonly heading = input<string>();
  /** URLs as a list or joined by ",". */
  readonly images = input<string | readonly string[]>();
  readonly state = input<string>();
  readonly colour = input('');
  readonly cancellable = input(false);
  readonly opened = output();
  readonly cancelled = output();
}
