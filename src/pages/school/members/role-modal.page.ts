/*
 * Offers the roles of student and parent and closes with the one tapped. The choices are fixed in
 * `roles`, so nothing is loaded.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';

/**
 * `name` is the label for the user, and `value` is the code that the opener should compare.
 * `value` also tracks the rows, so it must be unique.
 */
interface Role {
  name: string;
  value: 'STUDENT' | 'PATRIARCH';
}

/** No page opens this one yet. */
@Component({
  selector: 'app-role-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader],
  template: `
    <ion-header heading="角色选择" />
    <ion-content>
      <div class="card">
        @for (role of roles; track role.value) {
          <button class="row opens" (click)="page.close(role)">{{ role.name }}</button>
        }
      </div>
    </ion-content>
  `,
})
export class RoleModalPage {
  readonly page = inject<Page<Role>>(Page);
  protected readonly roles: Role[] = [
    { name: '学生', value: 'STUDENT' },
    { name: '家长', value: 'PATRIARCH' },
  ];
}
