/*
 * Lets the user report dangers that belong to none of the task's answers. The state lives in the
 * shared task and not in this component: `newProblem` holds the one being written, and `problems`
 * the confirmed ones. A new problem starts empty, moves to the list on confirmation, and can still
 * be edited or removed there.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircleOutline } from 'ionicons/icons';
import { Finding } from '../../../components/finding/finding';
import { FindingBox } from '../../../components/finding/finding.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { PROBLEM_FORM, type OpenTask, type Problem } from './open-task';

// Registers the icon that the template requests by the name `add-circle-outline`.
addIcons({ addCircleOutline });

/**
 * Also shown by the result page if a problem is incomplete on submission.
 */
export const INCOMPLETE_PROBLEM = '请填写隐患描述和隐患区域';

@Component({
  selector: 'app-problems',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FindingBox, IonIcon],
  template: `
    @let open = task();
    <div class="row head">
      <h2 class="grow">其他问题</h2>
      @if (!open.newProblem()) {
        <button class="icon" aria-label="添加其他问题" (click)="add()">
          <ion-icon name="add-circle-outline" aria-hidden="true" />
        </button>
      }
    </div>
    @if (open.newProblem(); as finding) {
      <app-finding [finding]="finding" [form]="form" />
      <div class="block buttons">
        <button class="second red" (click)="open.newProblem.set(undefined)">取消</button>
        <button class="main" (click)="confirm()">确认</button>
      </div>
    }
    @for (problem of open.problems(); track problem) {
      <button
        class="row unfolds"
        [attr.aria-expanded]="!problem.folded()"
        (click)="problem.folded.set(!problem.folded())"
      >
        <span class="cut">{{ problem.finding.text() }}</span>
      </button>
      @if (!problem.folded()) {
        <app-finding [finding]="problem.finding" [form]="form" />
        <div class="block"><button class="second red" (click)="remove(problem)">删除</button></div>
      }
    }
  `,
  styles: `
    .buttons {
      display: flex;
      gap: var(--gap);
    }
    .red {
      background: var(--red-soft);
      color: var(--red);
    }
  `,
  host: { class: 'card', style: 'display: block' },
})
export class Problems {
  readonly task = input.required<OpenTask>();
  protected readonly form = PROBLEM_FORM;
  private readonly util = inject(UtilService);

  protected add(): void {
    // The add button disappears while `newProblem` is set, so a second tap can't replace a
    // half-written problem.
    this.task().newProblem.set(new Finding());
  }

  protected confirm(): void {
    // If `addProblem` returns false, the new problem stays open with its input.
    if (!this.task().addProblem()) this.util.presentToast(INCOMPLETE_PROBLEM);
  }

  protected remove(problem: Problem): void {
    // Compares by identity, so another problem with the same text stays. The new array is what
    // makes the signal notify its readers.
    this.task().problems.update((problems) => problems.filter((one) => one !== problem));
  }
}
