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
import { parseScore, cleanTypedScore, type Point } from './score';

/** A field for a score from 0 to `full`: `<app-score-field [full]="20" [(point)]="point" />`. */
@Component({
  selector: 'app-score-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (!readonly()) {
      <button [attr.aria-pressed]="given() === full()" (click)="give(full())">满分</button>
      <button class="none" [attr.aria-pressed]="given() === 0" (click)="give(0)">0分</button>
      <input
        inputmode="decimal"
        autocomplete="off"
        placeholder="其他分数"
        aria-label="其他分数"
        [value]="point()"
        (input)="type($any($event.target))"
      />
    } @else if (given() >= 0) {
      <span class="tag" [class.red]="given() < full()">{{ given() }}分</span>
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
    .none[aria-pressed='true'] {
      background: var(--red);
    }
  `,
})
export class ScoreField {
  readonly full = input.required<number>();
  readonly point = model.required<Point>();
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Emits after every input, even if the score stays the same. */
  readonly entered = output();

  protected readonly given = computed(() => parseScore(this.point()));
  private readonly util = inject(UtilService);

  protected give(point: Point): void {
    this.point.set(point);
    this.entered.emit();
  }

  protected type(field: HTMLInputElement): void {
    const typed = cleanTypedScore(field.value);
    const tooHigh = parseScore(typed) > this.full();
    if (tooHigh) this.util.presentToast('分数不能大于总分数');
    const point = tooHigh ? '' : typed;
    field.value = `${point}`;
    this.give(point);
  }
}
