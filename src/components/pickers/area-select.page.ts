import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Page } from '../../core/navigation/page';
import type { SchoolArea } from '../../core/school/school-area';
import { PageHeader } from '../page/page-header.component';
import { AreaTree } from './area-tree.component';

/** One area, several areas, or an object without an id if the user chose no particular area. */
export type AreaChoice = SchoolArea | SchoolArea[] | { id?: undefined; name?: string };

/** Modal page for choosing areas of the selected school. Returns undefined if the user goes back. */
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
  /** Whether to offer "不限区域" instead of "清除选择". Only with `single`. */
  readonly clear = input(false);

  protected readonly preselected = computed(() => this.area() || []);
  protected readonly selected = linkedSignal<SchoolArea[]>(() => [...this.preselected()]);
}
