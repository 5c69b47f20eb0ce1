import { ChangeDetectionStrategy, Component, inject, input, signal, type Signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { funnelOutline } from 'ionicons/icons';
import { NavService } from '../../core/navigation/nav.service';
import type { SearchFilter } from '../../core/requests/api.service';
import { fixDate } from '../../core/texts/times';
import type { FilterForm, FilterKind } from './filter-modal.page';

addIcons({ funnelOutline });

export interface ListFilter {
  /** The conditions that the user has set; undefined without a filter. */
  readonly form: Signal<FilterForm | undefined>;
  reset(): void;
  choose(): Promise<void>;
}

/** Creates the filter of a list page. The user sets the conditions in `FilterModalPage`. */
export function createFilter(type: () => FilterKind): ListFilter {
  const nav = inject(NavService);
  const form = signal<FilterForm | undefined>(undefined);
  return {
    form: form.asReadonly(),
    reset: () => form.set(undefined),
    async choose() {
      form.set((await nav.modal('FilterModalPage', { type: type() }, { cssClass: 'sheet' })) ?? form());
    },
  };
}

/** Returns the conditions for a filter's text and dates. Services ignore conditions without a value. */
export function textAndDateFilters(
  { name, startTime, endTime }: FilterForm,
  textField: string,
  dateField: string,
): SearchFilter[] {
  const time = (text?: string) => (text ? fixDate(text) : null);
  return [
    { name: textField, op: '*', value: name },
    { name: dateField, op: '>=', value: time(startTime) },
    { name: dateField, op: '<=', value: time(endTime) },
  ];
}

/**
 * The buttons for setting and resetting a filter, in the header of a list page:
 * `<app-filter-buttons [filter]="filter" />`.
 */
@Component({
  selector: 'app-filter-buttons',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (filter().form()) {
      <button class="link" (click)="filter().reset()">重置</button>
    }
    <button class="link" (click)="filter().choose()"><ion-icon name="funnel-outline" aria-hidden="true" />筛选</button>
  `,
  styles: `
    :host {
      flex: none;
      align-self: center;
      margin-inline-start: 4px;
    }
    ion-icon {
      margin-inline-end: 4px;
      vertical-align: middle;
    }
  `,
})
export class FilterButtons {
  readonly filter = input.required<ListFilter>();
}
