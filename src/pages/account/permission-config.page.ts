/*
 * Shows a header and a card with one fixed camera row; the class is empty because the template
 * reads no state and calls no method.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';

@Component({
  selector: 'app-permission-config-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader],
  template: `
    <ion-header heading="权限管理" />
    <ion-content>
      <div class="card"><p class="row opens">摄像头</p></div>
    </ion-content>
  `,
})
export class PermissionConfigPage {}
