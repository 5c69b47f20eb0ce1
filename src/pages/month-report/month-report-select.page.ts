/*
 * Lets the user tick several accident types and closes with the ids of the ticked ones as the
 * page's result. The options from `data` seed a local signal, ticks change only that signal, and
 * nothing leaves the page until the user confirms.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { Page } from '../../core/navigation/page';

export interface AccidentTypeOption {
  id: string;
  name: string;
  checked: boolean;
}

/** Sheet to choose the accident types to fill in. */
@Component({
  selector: 'app-month-report-select-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <p class="soft small">支持多选，选中后所需项后在对应新增列表项内填入统计数值</p>
    <header>
      <strong class="grow">选择需要填报的数据类型</strong>
      <button class="link" (click)="submit()">确定</button>
    </header>
    <div class="types">
      @for (type of types(); track $index) {
        <label class="row">
          <input type="checkbox" [checked]="type.checked" (change)="toggle($index)" />
          {{ type.name }}
        </label>
      }
    </div>
  `,
  styles: `
    :host {
      padding: var(--edge) 0 env(safe-area-inset-bottom);
      background: var(--surface);
    }
    p,
    header {
      padding: 0 var(--edge);
    }
    header {
      display: flex;
      align-items: center;
    }
    .types {
      overflow-y: auto;
    }
  `,
})
export class MonthReportSelectPage {
  readonly page = inject<Page<string[]>>(Page);
  readonly data = input<readonly AccidentTypeOption[]>([]);
  /**
   * Writable, so ticks are kept here until `data` changes, which replaces them with the new
   * options.
   */
  protected readonly types = linkedSignal(() => this.data());

  protected toggle(index: number): void {
    // `with` copies the array and the spread copies the option, so the caller's array stays
    // unchanged and the signal gets a new value to react to.
    this.types.update((types) => types.with(index, { ...types[index]!, checked: !types[index]!.checked }));
  }

  protected submit(): void {
    // The ids keep the order of the options. With nothing ticked, the result is [].
    void this.page.close(
      this.types()
        .filter(({ checked }) => checked)
        .map(({ id }) => id),
    );
  }
}
