/*
 * Lets the user enter a month and one text per duty. `existing` selects the duties, the initial
 * month and the initial texts, and typing then replaces single texts in `records`. The submit
 * button looks for the first empty text, shows an alert and scrolls to its field.
 */
import { ChangeDetectionStrategy, Component, ElementRef, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DateField } from '../../components/fields/date-field.component';
import { scrollAndHighlight } from '../../components/fields/scroll-and-highlight';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { toPicker } from '../../core/texts/times';
import { DUTIES, SAMPLE } from './duties';

/** Form for a work report. Submitting sends nothing, because no service accepts these reports yet. */
@Component({
  selector: 'app-police-report-form-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header [heading]="existing() ? '编辑工作月报' : '新建工作月报'" />
    <ion-content>
      <div class="card">
        <div class="row opens">
          <span class="name">月报日期：</span>
          <app-date-field class="value" kind="month" format="yyyy年MM月" label="月报日期" required [(value)]="month" />
        </div>
      </div>
      @for (duty of duties(); track duty; let index = $index) {
        <section class="card padded">
          <h3>{{ duty.title }}</h3>
          <p class="soft small">{{ duty.requirement }}</p>
          <textarea
            rows="5"
            [attr.aria-label]="duty.title"
            [placeholder]="existing() ? '请填写相关情况' : '请填写工作情况记录'"
            [value]="records()[index]"
            (input)="write(index, $any($event.target).value)"
          ></textarea>
        </section>
      }
    </ion-content>
    <ion-footer class="actions">
      <button class="main" (click)="submit()">确定并上报</button>
    </ion-footer>
  `,
  styles: `
    textarea {
      margin-top: var(--gap);
    }
  `,
})
export class ReportFormPage {
  readonly id = input('');
  readonly existing = input(false);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly util = inject(UtilService);

  /**
   * Writable for the date field, but falls back to its initial value if `existing` changes.
   */
  protected readonly month = linkedSignal(() => (this.existing() ? SAMPLE.month : toPicker()));
  /**
   * An existing report shows the first three duties, a new one all five. `records` is built from
   * this list, so their indexes match.
   */
  protected readonly duties = computed(() => (this.existing() ? DUTIES.slice(0, 3) : DUTIES));
  /**
   * The sample has five records and an existing report needs indexes 0 to 2, so the lookup finds a
   * text each time.
   */
  protected readonly records = linkedSignal(() =>
    this.duties().map((_, index) => (this.existing() ? SAMPLE.records[index]! : '')),
  );

  protected write(index: number, record: string): void {
    // Creates a new array, because a signal would not notice a change inside the old one.
    this.records.update((records) => records.with(index, record));
  }

  protected submit(): void {
    // For the texts "a", "" and "", this is 1, the second duty. It is -1 if none is empty.
    const missing = this.records().indexOf('');
    if (missing < 0) return;
    this.util.ionAlert('请填写完整月报');
    // The template renders one textarea per duty in the same order, so the record's index also
    // finds its field.
    scrollAndHighlight(this.host.querySelectorAll('textarea')[missing]!);
  }
}
