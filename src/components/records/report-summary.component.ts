import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MediaDisplayComponent } from '../media/media-display.component';

/**
 * The first picture and the text of a report, above the form for a later step. The place of the report is passed as the
 * element's content.
 */
@Component({
  selector: 'app-report-summary',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MediaDisplayComponent],
  template: `
    <button class="card" (click)="opened.emit()">
      <app-media-display single [urls]="images()" />
      <span class="grow">
        <strong>{{ text() || '无文字描述' }}</strong>
        <span class="where cut soft small"><ng-content /></span>
      </span>
    </button>
  `,
  styles: `
    button {
      display: flex;
      gap: var(--gap);
      width: calc(100% - 2 * var(--edge));
      padding: var(--gap);
      text-align: start;
    }
    app-media-display {
      flex: none;
      width: 56px;
    }
    .where {
      display: block;
    }
    strong {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 4;
    }
  `,
})
export class ReportSummary {
  readonly text = input<string>();
  /** URLs joined by ",". */
  readonly images = input<string>();
  readonly opened = output();
}
