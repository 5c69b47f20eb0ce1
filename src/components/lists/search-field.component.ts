import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  input,
  model,
  output,
  signal,
  untracked,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { searchOutline } from 'ionicons/icons';

addIcons({ searchOutline });

/**
 * Creates the `query` of a `pagedList`. The search starts when `begin` is called, not with every letter. Before the
 * first search, `query` returns `readFirstInput()`, which is undefined by default.
 */
export function searchFor<T>(readInput: () => T, readFirstInput: () => T | undefined = () => undefined) {
  const count = signal(0);
  return {
    count: count.asReadonly(),
    begin: () => count.update((times) => times + 1),
    query: () => untracked(count() ? readInput : readFirstInput),
  };
}

/**
 * A search field. `text` changes with every letter, for a search on the phone. `entered` emits on the Enter key, for a
 * search by a service. With `composedOnly`, `text` ignores unfinished pinyin, which matches no Chinese name.
 */
@Component({
  selector: 'app-search-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <ion-icon name="search-outline" aria-hidden="true" />
    <input
      type="search"
      enterkeyhint="search"
      [attr.aria-label]="placeholder()"
      [placeholder]="placeholder()"
      [value]="text()"
      (input)="onInput($any($event))"
      (compositionend)="text.set($any($event.target).value)"
      (keyup.enter)="$any($event.target).blur(); entered.emit(text())"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 4px var(--edge) 10px;
      padding: 0 12px;
      border-radius: 10px;
      background: var(--surface);
    }
    :host-context(ion-header) {
      background: var(--ground);
    }
    input {
      flex: 1;
      min-width: 0;
      height: 44px;
      border: 0;
      outline: 0;
      background: none;
    }
    :host:focus-within {
      outline: 2px solid var(--blue);
    }
  `,
})
export class SearchField {
  readonly text = model('');
  readonly placeholder = input('搜索');
  readonly composedOnly = input(false, { transform: booleanAttribute });
  readonly entered = output<string>();

  protected onInput({ target, isComposing }: InputEvent): void {
    if (!this.composedOnly() || !isComposing) this.text.set((target as HTMLInputElement).value);
  }
}
