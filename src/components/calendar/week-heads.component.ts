import { ChangeDetectionStrategy, Component } from '@angular/core';

/** The weekday names above `app-month`. */
@Component({
  selector: 'app-week-heads',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (day of '日一二三四五六'; track day) {
      <span>{{ day }}</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(7, 1fr);
      color: var(--text-soft);
      font-size: var(--small);
      line-height: 32px;
      text-align: center;
    }
  `,
})
export class WeekHeads {}
