import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MediaDisplayComponent } from './media/media-display.component';

/** In pixels, for a row with three lines under its head, or with four where it names the school. */
export const reportRowHeight = (school: boolean) => (school ? 149 : 128);

/**
 * One report in a list: what it says, its picture and its state; what stands inside are its further lines. An
 * `app-avatar` among them takes the place of the picture.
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
  /** Addresses joined by ",", or a list of them. */
  readonly images = input<string | readonly string[]>();
  /** In a word, and in which colour. */
  readonly state = input<string>();
  readonly colour = input('');
  readonly cancellable = input(false);
  readonly opened = output();
  readonly cancelled = output();
}
