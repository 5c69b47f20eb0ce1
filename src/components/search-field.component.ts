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
 * Makes a search for the query of a `pagedList`: `begin` loads the list anew, also when the fields are unchanged. `sought`
 * is undefined until the first search; after it, `sought` reads the fields whenever the list begins anew.
 */
export function searchFor<T>(entered: () => T) {
  const count = signal(0);
  return {
    /** How often the user has searched. */
    count: count.asReadonly(),
    begin: () => count.update((times) => times + 1),
    sought: () => (count() ? untracked(entered) : undefined),
  };
}

/**
 * Follows every letter with `text`; `entered` tells of the Enter key, for searches that a server does. With `written`
 * only what stands there counts: half a syllable on its way to a Chinese name finds nobody.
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
      (input)="follow($any($event))"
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
  readonly written = input(false, { transform: booleanAttribute });
  readonly entered = output<string>();

  protected follow({ target, isComposing }: InputEvent): void {
    if (!this.written() || !isComposing) this.text.set((target as HTMLInputElement).value);
  }
}
