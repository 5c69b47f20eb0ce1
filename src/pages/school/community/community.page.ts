/*
 * Shows a fixed page with two header buttons and one picture. The class is empty, so the template
 * has no data, requests or handlers behind it.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { helpCircleOutline, searchOutline } from 'ionicons/icons';
import { PageHeader } from '../../../components/page/page-header.component';

// The template names icons in another form than the import: `searchOutline` is registered as
// `search-outline`. An icon that isn't registered can't be found by its name.
addIcons({ helpCircleOutline, searchOutline });

/** Placeholder for the planned community. The buttons do nothing yet. */
@Component({
  selector: 'app-community-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, PageHeader],
  template: `
    <ion-header heading="社区">
      <button class="icon" aria-label="搜索"><ion-icon name="search-outline" aria-hidden="true" /></button>
      <button class="link"><ion-icon name="help-circle-outline" aria-hidden="true" />提问</button>
    </ion-header>
    <ion-content><img src="assets/imgs/home.svg" alt="" /></ion-content>
  `,
})
export class CommunityPage {}
