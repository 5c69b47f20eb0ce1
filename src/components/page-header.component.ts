import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { defineCustomElement } from '@ionic/core/components/ion-header.js';
import { defineCustomElement as defineButtons } from '@ionic/core/components/ion-buttons.js';
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { addIcons } from 'ionicons';
import { chevronBack } from 'ionicons/icons';
import { NavService } from '../core/nav.service';
import { Page } from '../core/page';

defineCustomElement();
defineButtons();
addIcons({ chevronBack });

/**
 * The head of a page: `<ion-header heading="隐患上报">`. Buttons inside it stand on the right;
 * what carries `below` (a search field, tabs) stands under the title.
 */
@Component({
  selector: 'ion-header[heading]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonToolbar, IonTitle, IonIcon],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-toolbar>
      @if (back() && page.place !== 'tab') {
        <ion-buttons slot="start">
          @if (leave()) {
            <button class="link" (click)="nav.back('header')">{{ leave() }}</button>
          } @else {
            <button class="icon" aria-label="返回" (click)="nav.back('header')">
              <ion-icon name="chevron-back" aria-hidden="true" />
            </button>
          }
        </ion-buttons>
      }
      <ion-title>{{ heading() }}</ion-title>
      <ion-buttons slot="end"><ng-content /></ion-buttons>
    </ion-toolbar>
    <ng-content select="[below]" />
  `,
})
export class PageHeader {
  readonly heading = input.required<string>();
  /** False where a choice is expected. */
  readonly back = input(true);
  /** A word in place of the arrow, for what is cancelled rather than left. */
  readonly leave = input('');
  protected readonly nav = inject(NavService);
  protected readonly page = inject(Page);
}
