/*
 * Shows one notice with its publisher, time and text. The notice arrives complete through `data`,
 * and only the publisher is looked up, by the notice's domain. While there is no publisher name,
 * the template shows a fixed one.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { BindingService } from '../members/binding.service';
import type { LocalMessage } from './local-notices.service';

@Component({
  selector: 'app-school-message-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, PageHeader],
  template: `
    <ion-header heading="详情" />
    <ion-content>
      <article class="card padded">
        <h2>{{ data().title }}</h2>
        <p class="soft small">发布者：{{ publisher.data()?.name ?? '校园Quillon' }}</p>
        <p class="soft small">发布时间：{{ data().createTime | date: 'yyyy/MM/dd HH:mm' }}</p>
        <p class="text">{{ data().message }}</p>
      </article>
    </ion-content>
  `,
  styles: `
    h2 {
      margin-bottom: var(--gap);
      text-align: center;
    }
    .text {
      margin-top: var(--gap);
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class SchoolMessageDetailPage {
  /**
   * The opening page must pass a notice, because reading a required input without a value throws
   * an error.
   */
  readonly data = input.required<LocalMessage>();

  private readonly bindings = inject(BindingService);
  /**
   * A notice without a domain gets a successful reply with null, so no school is looked up and the
   * fixed name stays.
   */
  protected readonly publisher = loaded(
    () => this.data().domain,
    async (domain) => (domain ? this.bindings.school(domain) : { ok: true, data: null }),
  );
}
