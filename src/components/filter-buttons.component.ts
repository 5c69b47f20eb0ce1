import { ChangeDetectionStrategy, Component, inject, input, signal, type Signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { funnelOutline } from 'ionicons/icons';
import { NavService } from '../core/navigation/nav.service';
import type { SearchFilter } from '../core/requests/api.service';
import { fixDate } from '../core/texts/times';
import type { FilterForm, FilterKind } from './filter-modal.page';

addIcons({ funnelOutline });

export interface Filtering {
  /** What the user has entered; nothing while no filter is in force. */
  readonly form: Signal<FilterForm | undefined>;
  reset(): void;
  choose(): Promise<void>;
}

/** The filter of a list page, from its sheet. */
export function filtering(type: () => FilterKind): Filtering {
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

/** The words and the days of a filter; the services take a condition without a value as none. */
export function wordsAndDays({ name, startTime, endTime }: FilterForm, words: string, day: string): SearchFilter[] {
  const time = (text?: string) => (text ? fixDate(text) : null);
  return [
    { name: words, op: '*', value: name },
    { name: day, op: '>=', value: time(startTime) },
    { name: day, op: '<=', value: time(endTime) },
  ];
}

/** In the head of a list: `<app-filter-buttons [filter]="filter" />`. */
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
  readonly filter = input.required<Filtering>();
}
