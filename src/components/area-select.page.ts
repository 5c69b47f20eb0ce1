import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Page } from '../core/navigation/page';
import type { SchoolArea } from '../core/school/school-area';
import { AreaTree } from './area-tree.component';
import { PageHeader } from './page-header.component';

/** One area, several, or a record without an id: no area in particular. */
export type AreaChoice = SchoolArea | SchoolArea[] | { id?: undefined; name?: string };

/** Modal page to choose areas of the current school. Going back gives nothing: the former choice stays. */
@Component({
  selector: 'app-area-select-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AreaTree, IonContent, PageHeader],
  template: `
    <ion-header heading="选择区域">
      @if (!single() && selected().length) {
        <button class="link" (click)="page.close(selected())">确定</button>
      }
    </ion-header>
    <ion-content>
      <app-area-tree [single]="single()" [(selected)]="selected" (picked)="page.close($event)">
        @if (single() && clear()) {
          <button class="link" (click)="page.close({ name: '所有区域' })">不限区域</button>
        } @else if (single() && preselected().length) {
          <button class="link" (click)="page.close({})">清除选择</button>
        }
      </app-area-tree>
    </ion-content>
  `,
})
export class AreaSelectPage {
  readonly page = inject<Page<AreaChoice>>(Page);
  readonly area = input<SchoolArea[] | ''>([]);
  readonly single = input(false);
  /** Offers, for a single choice, to take no area at all. */
  readonly clear = input(false);

  protected readonly preselected = computed(() => this.area() || []);
  protected readonly selected = linkedSignal<SchoolArea[]>(() => [...this.preselected()]);
}
