/*
 * Shows one safety regulation with its date, its office, its text and its files to download. The
 * id that the list passes on starts the load, and the template switches from the load state to the
 * article once there is data.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Downloads } from '../../components/files/downloads.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Article } from '../../components/records/article.component';
import { RichText } from '../../components/records/rich-text.component';
import { mToMs } from '../../core/texts/times';
import { SafetyDocumentService } from './safety-document.service';

@Component({
  selector: 'app-regulation-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Article, DatePipe, Downloads, IonContent, LoadStateComponent, PageHeader, RichText],
  template: `
    <ion-header heading="安全制度" />
    <ion-content>
      @if (regulation.data(); as one) {
        <app-article [heading]="one.title">
          <ng-container ngProjectAs="[note]">
            {{ ms(one.createTime) | date: 'yyyy/MM/dd' }} {{ one.unit || '校园发布' }}
          </ng-container>
          <app-rich-text asWritten [html]="one.conext" />
        </app-article>
        <app-downloads [urls]="one.fileUrl" />
      } @else {
        <app-load-state [of]="regulation" />
      }
    </ion-content>
  `,
})
export class RegulationPage {
  readonly id = input.required<number>();

  private readonly documents = inject(SafetyDocumentService);

  /**
   * The `date` pipe takes numbers as milliseconds, so the template converts `createTime` first.
   */
  protected readonly ms = mToMs;
  /**
   * Takes the signal `id` itself, not its value: a required input can't be read while the fields
   * are being initialized.
   */
  protected readonly regulation = loaded(this.id, (id) => this.documents.regulation(id));

  constructor() {
    closeWhenRefused(this.regulation);
  }
}
