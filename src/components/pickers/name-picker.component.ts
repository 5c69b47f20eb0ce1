/*
 * Filters an already requested list by name and emits the tapped item. The parent owns the loading
 * and passes its state in `items`, which is displayed whenever no name is left to show, be it
 * while loading or after a search without a match.
 */
import { ChangeDetectionStrategy, Component, computed, input, output, signal } from '@angular/core';
import { NamedPipe } from '../../pipes/named.pipe';
import { SearchField } from '../lists/search-field.component';
import { LoadStateComponent } from '../page/load-state.component';
import type { Loaded } from '../page/loaded';

interface Named {
  id: string;
  name?: string;
}

/** A short list of names to choose from. */
@Component({
  selector: 'app-name-picker',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadStateComponent, NamedPipe, SearchField],
  template: `
    @if (searchable()) {
      <app-search-field [(text)]="text" />
    }
    <div class="card">
      @for (item of shown(); track item.id) {
        <button class="row" (click)="picked.emit(item)">{{ item.name | named }}</button>
      } @empty {
        <app-load-state [of]="items()" />
      }
    </div>
  `,
})
export class NamePicker<T extends Named> {
  readonly items = input.required<Loaded<T[]>>();
  readonly searchable = input(true);
  readonly picked = output<T>();

  protected readonly text = signal('');
  protected readonly shown = computed(() => {
    const items = this.items().data() ?? [];
    const text = this.text().toLowerCase();
    // Text of only spaces counts as no search, but spaces around other text must match, too. Items
    // without a name disappear during a search.
    return text.trim() ? items.filter(({ name }) => name?.toLowerCase().includes(text)) : items;
  });
}
