/*
 * Lets the user set a score with two buttons or by typing, and shows it as a tag when readonly.
 * Both ways of entering go through `setPoint`. `point` keeps the text as typed, such as "3.",
 * while `score` is the number that the template compares.
 */
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { parseScore, cleanTypedScore, type Score } from './score';

/** A field for a score from 0 to `full`: `<app-score-field [full]="20" [(point)]="point" />`. */
@Component({
  selector: 'app-score-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (!readonly()) {
      <button answer [attr.aria-pressed]="score() === full()" (click)="setPoint(full())">满分</button>
      <button answer class="zero" [attr.aria-pressed]="score() === 0" (click)="setPoint(0)">0分</button>
      <input
        inputmode="decimal"
        autocomplete="off"
        placeholder="其他分数"
        aria-label="其他分数"
        [value]="point()"
        (input)="onInput($any($event.target))"
      />
    } @else if (score() >= 0) {
      <span class="tag" [class.red]="score() < full()">{{ score() }}分</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(3, 1fr);
      gap: 8px;
    }
    .tag {
      justify-self: start;
      font-size: var(--normal);
      font-weight: 600;
    }
    button,
    input {
      min-width: 0;
      border: 0;
      border-radius: 8px;
      background: var(--ground);
      color: var(--text);
      text-align: center;
    }
    [aria-pressed='true'] {
      background: var(--blue);
      color: #fff;
      font-weight: 600;
    }
    .zero[aria-pressed='true'] {
      background: var(--red);
    }
  `,
})
export class ScoreField {
  readonly full = input.required<number>();
  readonly point = model.required<Score>();
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Emits after every input, even if the score stays the same. */
  readonly entered = output();

  /**
   * NaN without a score. It equals nothing and isn't >= 0, so neither button is pressed and no tag
   * appears.
   */
  protected readonly score = computed(() => parseScore(this.point()));
  private readonly util = inject(UtilService);

  /**
   * Updates `point` first, so that listeners of `entered` find the new score.
   */
  protected setPoint(point: Score): void {
    this.point.set(point);
    this.entered.emit();
  }

  protected onInput(field: HTMLInputElement): void {
    const typed = cleanTypedScore(field.value);
    // With a full score of 20, "20.55" is cut to "20.5", which is too high and empties the field.
    // NaN is never too high, so an empty field passes.
    const tooHigh = parseScore(typed) > this.full();
    if (tooHigh) this.util.presentToast('分数不能大于总分数');
    const point = tooHigh ? '' : typed;
    // Written directly because the binding doesn't notice when `point` stays the same: after 12,
    // typing "12a" gives 12 again, and the "a" would remain.
    field.value = `${point}`;
    this.setPoint(point);
  }
}
