import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { RowWindow } from '../../../components/row-window.component';
import { UtilService } from '../../../core/util.service';
import type { Answer } from './answer';
import { AnswerRow, isOpen } from './answer-row.component';
import type { OpenTask } from './open-task';
import type { Group } from './task-kind';

type Row = Group | Answer;

const isGroup = (row: Row): row is Group => 'answers' in row;

/** The answers of a task under the names of their groups. Of thousands, only those on the screen are in the document. */
@Component({
  selector: 'app-answer-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AnswerRow, NgTemplateOutlet, RowWindow],
  template: `
    <ng-template #line let-row>
      @if (asGroup(row); as group) {
        <div class="group">
          <button
            class="row unfolds"
            [attr.aria-expanded]="!group.folded()"
            (click)="group.folded.set(!group.folded())"
          >
            {{ group.label ?? group.name }}
          </button>
          @if (!judged()) {
          } @else if (task().facts.state === 'NEW') {
            <button
              role="switch"
              [attr.aria-label]="group.name + '通过'"
              [attr.aria-checked]="passes(group) || undone() === group"
              [disabled]="!task().editable()"
              (click)="judge(group)"
            ></button>
          } @else {
            <span class="tag" [class]="passes(group) ? 'green' : 'red'">{{ passes(group) ? '通过' : '未通过' }}</span>
          }
        </div>
      } @else {
        <app-answer-row [task]="task()" [answer]="row" [judged]="judged()" [byCode]="byCode()" />
      }
    </ng-template>
    @for (part of parts(); track part[0]) {
      @if (standsAlone(part[0]!)) {
        <ng-container *ngTemplateOutlet="line; context: { $implicit: part[0] }" />
      } @else {
        <app-row-window [rows]="part" [height]="rowHeight()" [template]="line" />
      }
    } @empty {
      <p class="empty">没有数据</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .group {
      display: flex;
      align-items: center;
      padding-inline-end: var(--edge);
      font-weight: 600;
    }
    .group > .row {
      flex: 1;
      width: auto;
    }
  `,
})
export class AnswerList {
  readonly task = input.required<OpenTask>();
  readonly groups = input.required<readonly Group[]>();
  readonly judged = input(true);
  readonly byCode = input(false);
  /** Without it, all rows are as high as their texts ask for. */
  readonly rowHeight = input(0);

  /** It was passed by hand, though not all in it is in order. */
  protected readonly undone = signal<Group | undefined>(undefined);
  private readonly util = inject(UtilService);

  private readonly rows = computed<Row[]>(() =>
    this.groups().flatMap((group) => [
      ...(group.whole || this.byCode() ? [] : [group]),
      ...(group.folded() ? [] : group.answers),
    ]),
  );
  /** Rows of one height stay together; one that is open stands alone. */
  protected readonly parts = computed(() => {
    const parts: Row[][] = [];
    let last: Row[] | undefined;
    for (const row of this.rows()) {
      const alone = this.standsAlone(row);
      if (alone || !last) parts.push((last = [row]));
      else last.push(row);
      if (alone) last = undefined;
    }
    return parts;
  });

  protected asGroup(row: Row): Group | undefined {
    return isGroup(row) ? row : undefined;
  }

  /** It is as high as it takes. */
  protected standsAlone(row: Row): boolean {
    return !this.rowHeight() || (!isGroup(row) && isOpen(row));
  }

  protected passes({ answers }: Group): boolean {
    return !answers.some((answer) => answer.fails());
  }

  /** By hand an area can only fail: it passes with the last thing in it that does. */
  protected judge(group: Group): void {
    group.folded.set(false);
    if (this.passes(group)) return group.answers.forEach((answer) => answer.judge(false));
    this.util.presentToast('有检查项目未通过');
    this.undone.set(group);
    setTimeout(() => this.undone.set(undefined), 500);
  }
}
