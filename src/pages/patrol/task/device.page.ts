/*
 * Shows the finding of one device for editing, on a copy and not on the answer itself. `editing`
 * provides the copy, and its `save` runs when the user confirms.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { FindingBox } from '../../../components/finding/finding.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import type { Answer } from './answer';
import { editing } from './editing';
import type { OpenTask } from './open-task';

/** Form for a fault of a scanned device. */
@Component({
  selector: 'app-patrol-device-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FindingBox, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="设备设施巡查" />
    <ion-content>
      @if (copy(); as device) {
        <app-finding
          class="card"
          [finding]="device.finding()!"
          [form]="task()!.kind.finding"
          [readonly]="!task()!.editable()"
        >
          <div class="row">
            <span class="name">设备名称:</span>
            <span class="value">{{ device.subject.name }}</span>
          </div>
          <p class="block">{{ device.subject.code }} {{ device.subject.areaName }}</p>
        </app-finding>
      } @else {
        <p class="empty">没有数据</p>
      }
    </ion-content>
    @if (task()?.editable()) {
      <ion-footer class="actions"><button class="main" (click)="edit.save()">确认</button></ion-footer>
    }
  `,
})
export class PatrolDevicePage {
  readonly page = inject<Page>(Page);
  readonly task = input<OpenTask>();
  readonly answer = input<Answer>();

  /**
   * A missing answer becomes an empty list, so there is no copy and the page shows its empty text.
   */
  protected readonly edit = editing(this.task, () => [this.answer() ?? []].flat(), {
    // Fails the copy right away, which creates a finding if there is none. The template relies on
    // that when it reads `finding()!`. The original answer keeps its result.
    prepare: (copy) => copy.judge(false),
  });
  protected readonly copy = computed(() => this.edit.copies()[0]);
}
