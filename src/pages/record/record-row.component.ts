import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { StatePipe } from '../../pipes/state.pipe';
import type { SchoolRecord } from './record.service';

const COLOURS: Record<string, string> = { CREATED: 'orange', RESOLVED: 'orange', COMPLETED: 'green', CANCELED: 'grey' };

/** In pixels, with the distance to the row above; one that names the school has a line more. */
export const rowHeight = (school: boolean) => (school ? 149 : 128);

/** One record in a list. All rows of a list have the same height. */
@Component({
  selector: 'app-record-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, MediaDisplayComponent, StatePipe],
  template: `
    <button class="record" (click)="opened.emit()">
      <app-media-display single [urls]="record().images" />
      <span class="head">
        <strong class="grow cut">{{ record().description }}</strong>
        <span class="tag" [class]="colours[record().state]">{{ record().state | state }}</span>
      </span>
      <span class="cut">上报人：{{ record().creator?.name ?? '游客' }}</span>
      @if (school()) {
        <span class="cut">学校：{{ record().school?.name }}</span>
      }
      <span class="cut">区域：{{ record().area?.name }}</span>
      <time>{{ record().createTime | date: 'yyyy-MM-dd HH:mm' }}</time>
    </button>
    @if (cancellable()) {
      <button class="link" (click)="cancelled.emit()">撤销上报</button>
    }
  `,
  styleUrl: './record-row.component.css',
  host: { '[style.height.px]': 'rowHeight(school())' },
})
export class RecordRow {
  readonly record = input.required<SchoolRecord>();
  /** Names the school, for lists from several. */
  readonly school = input(false);
  readonly cancellable = input(false);
  readonly opened = output();
  readonly cancelled = output();

  protected readonly colours = COLOURS;
  protected readonly rowHeight = rowHeight;
}
