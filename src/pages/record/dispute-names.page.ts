/*
 * Lists the dispute types or relations and closes the page with the picked option as its result.
 * The input `of` selects both the heading and the request: "type" loads `/v1/dispute/type/all`
 * under the heading 纠纷类型.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { Option } from '../../components/fields/field';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { NamePicker } from '../../components/pickers/name-picker.component';
import { Page } from '../../core/navigation/page';
import { ApiService, listOf } from '../../core/requests/api.service';

/**
 * The keys are the permitted values of `of` and also a segment of the request path, so renaming
 * one changes the request.
 */
const HEADINGS = { type: '纠纷类型', relation: '纠纷关系' };

@Component({
  selector: 'app-dispute-names-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, NamePicker, PageHeader],
  template: `
    <ion-header [heading]="headings[of()]" />
    <ion-content><app-name-picker [items]="names" [searchable]="false" (picked)="page.close($event)" /></ion-content>
  `,
})
export class DisputeNamesPage {
  readonly page = inject<Page<Option>>(Page);
  readonly of = input.required<keyof typeof HEADINGS>();
  private readonly api = inject(ApiService);

  protected readonly headings = HEADINGS;
  protected readonly names = loaded(
    () => this.of(),
    (of) => listOf(this.api.module<Option[]>('dispute_url', `/v1/dispute/${of}/all`)),
  );
}
