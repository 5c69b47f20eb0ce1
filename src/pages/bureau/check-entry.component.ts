/*
 * Shows one entry of a table with the input that fits its type and writes each answer straight
 * into the signals of the `CheckEntry`, so the component holds no answer of its own. For choices
 * and scores, the entry derives the verdict from the answer; for texts, the user picks it
 * separately. A failed verdict can create a danger in the entry, which makes the form below
 * appear.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { Choices, type Choice } from '../../components/fields/choices.component';
import { FindingBox } from '../../components/finding/finding.component';
import { ScoreField } from '../../components/finding/score-field.component';
import { DANGER, type CheckEntry } from './check-entry';

/**
 * The third element marks the failing choice, like `unPassed` in `choices`. The boolean goes to
 * `setPassed` as it is.
 */
const VERDICTS: readonly Choice<boolean>[] = [
  [true, '通过'],
  [false, '不通过', true],
];

/** An entry of a table, with its answer and, for some failed entries (不通过), the form to report a danger. */
@Component({
  selector: 'app-check-entry',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Choices, FindingBox, ScoreField],
  template: `
    @let item = entry();
    <h4>
      {{ item.title }}
      @if (item.type === 'POINT') {
        <span class="soft">（{{ item.fullScore }}分）</span>
      }
    </h4>
    @switch (item.type) {
      @case ('RADIO') {
        <app-choices
          [attr.aria-label]="item.title"
          [choices]="choices()"
          [chosen]="item.value()"
          [readonly]="readOnly()"
          (chosenChange)="item.choose($event)"
        />
      }
      @case ('POINT') {
        <app-score-field
          [full]="item.fullScore"
          [point]="item.value()"
          [readonly]="readOnly()"
          (pointChange)="item.enterScore($event)"
        />
      }
      @case ('TEXT') {
        @for (field of item.fields; track field) {
          @if (readOnly()) {
            <p>
              <span class="soft">{{ field.label }}:</span> {{ field.value() }}
            </p>
          } @else {
            <label>
              <span class="soft">{{ field.label }}</span>
              <input [value]="field.value()" (input)="field.value.set($any($event.target).value)" />
            </label>
          }
        } @empty {
          @if (!readOnly()) {
            <textarea
              rows="2"
              [attr.aria-label]="item.title"
              [value]="item.value()"
              (input)="item.value.set($any($event.target).value)"
            ></textarea>
          } @else if (item.value()) {
            <p>{{ item.value() }}</p>
          }
        }
        <app-choices
          aria-label="结论"
          [choices]="verdicts"
          [chosen]="!item.failed()"
          [readonly]="readOnly()"
          (chosenChange)="item.setPassed($event)"
        />
      }
    }
    @if (item.danger(); as danger) {
      <app-finding [finding]="danger" [form]="form" [readonly]="readOnly() || !item.mayReportDanger" />
    }
  `,
  styleUrl: './check-entry.component.css',
})
export class CheckEntryBox {
  /**
   * Changed in place, so whoever passes the entry reads the answers from the same object.
   */
  readonly entry = input.required<CheckEntry>();
  /**
   * Locks the answers. The danger form is also locked if the entry doesn't allow reporting, but a
   * saved danger stays visible.
   */
  readonly readOnly = input(false);

  /**
   * `CheckEntry.problem` checks the danger against this same form.
   */
  protected readonly form = DANGER;
  protected readonly verdicts = VERDICTS;
  /**
   * Converts each choice to a tuple: id 7 with the label "否" and `unPassed` true becomes [7, "否",
   * true]. Picking it passes 7 to `choose`, which finds the choice again by its id and fails the
   * entry.
   */
  protected readonly choices = computed(() =>
    this.entry().choices.map(({ id, label, unPassed }): Choice<number | string> => [id, label, unPassed]),
  );
}
