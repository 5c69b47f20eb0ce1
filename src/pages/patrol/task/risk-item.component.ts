import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { FindingBox, scrollOnRequest } from '../../../components/finding/finding.component';
import { ScoreField } from '../../../components/finding/score-field.component';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';

/** An item of a risk assessment with its score and, if points were deducted, its finding. */
@Component({
  selector: 'app-risk-item',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FindingBox, ScoreField],
  template: `
    @let one = answer();
    <div class="block">
      <p>{{ one.subject.name }}（{{ one.subject.fullScore }}分）</p>
      <app-score-field
        [full]="one.subject.fullScore!"
        [point]="one.point()"
        [readonly]="!task().editable()"
        (pointChange)="one.setPoint($event)"
        (entered)="scored.emit()"
      />
    </div>
    @if (one.fails() && one.finding(); as found) {
      <app-finding [finding]="found" [form]="task().kind.finding" [readonly]="!task().editable()" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin-bottom: var(--gap);
      font-weight: 600;
    }
  `,
})
export class RiskItem {
  readonly task = input.required<OpenTask>();
  readonly answer = input.required<Answer>();
  readonly scored = output();

  constructor() {
    // An `app-finding` scrolls itself into view. If the user clears the score, the finding is hidden, so this component
    // scrolls into view instead.
    scrollOnRequest(() => (this.answer().fails() ? undefined : this.answer().finding()));
  }
}
