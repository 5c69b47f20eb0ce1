/*
 * Shows one maintenance entry, read-only or as a form, and hands the entered one back to the page
 * that opened it; it sends nothing to the service itself. The field definitions in GROUPS serve
 * both modes: the form edits them through `draft`, and the read-only view turns them into lines of
 * text with `textOf`. On confirmation, the fields are checked, the entry is put together from the
 * draft, and the page closes with it as the result.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import {
  day,
  device,
  line,
  media,
  radioChoice,
  type Field,
  type Start,
  type RecordData,
} from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines, type Line } from '../../components/records/lines.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Maintenance } from './entries';

const optional = (key: string, label: string) => line(key, label, '选填', '', { max: 50 });

const DEVICE = {
  ...device('deviceId', '设施设备名称', '请选择设备', { type: 'OTHER', isAll: true }),
  // An entry holds only the id and name of its device, so the text comes from the stored name.
  textOf: ({ deviceName }: RecordData) => deviceName,
};
const DAY = {
  ...day('maintainDate', '选择日期'),
  missing: '请选择日期',
  required: false,
  start: ({ record }: Start) => record?.['maintainDate'] ?? '',
  // Gets the plain entry, not the draft's record, so the date has no time part here.
  textOf: ({ maintainDate }: RecordData) => maintainDate,
};
const CERTIFICATE = media('fileUrls', '产品合格证', 1, false);
/**
 * An existing entry without an answer starts empty, since the default applies only when there is
 * no record at all. As text, everything but "YES" reads "无", including a missing answer.
 */
const HEALTH = {
  ...radioChoice('maintainerQuanlity', '更换人有无有效健康证', { YES: '有', NO: '无' }),
  // Only new entries start with "YES".
  start: ({ record = { maintainerQuanlity: 'YES' } }: Start): string => record['maintainerQuanlity'] ?? '',
  textOf: ({ maintainerQuanlity }: RecordData) => (maintainerQuanlity === 'YES' ? '有' : '无'),
};

/**
 * The order matters: the template treats the groups after the second differently. `shownGroups`
 * finds DAY and CERTIFICATE by identity, so the groups must contain these very objects, not
 * copies.
 */
const GROUPS: readonly { heading: string; fields: readonly Field[] }[] = [
  { heading: '', fields: [DEVICE, DAY] },
  {
    heading: '消毒',
    fields: [optional('cleanType', '消毒方式'), optional('cleanInfo', '消毒药物名称及浓度'), optional('clean', '清洗')],
  },
  {
    heading: '更换滤芯或滤膜或其他',
    fields: [
      optional('maintainDeviceName', '更换物品名称'),
      optional('maintainDeviceCode', '型号'),
      line('maintainDeviceNum', '数量', '选填', '', { keys: 'numeric', max: 5 }),
      CERTIFICATE,
      HEALTH,
    ],
  },
  {
    heading: '',
    fields: [
      line('maintainer', '执行人', '请填写执行人', '请填写执行人', { max: 10 }),
      line('checker', '检查者', '请填写检查者', '请填写检查者', { max: 10 }),
    ],
  },
];
/**
 * Used for both checking and collecting the input, so a field added to a group is covered by both.
 */
const FIELDS = GROUPS.flatMap(({ fields }) => fields);

@Component({
  selector: 'app-maintenance-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldForm, IonContent, IonFooter, Lines, MediaDisplayComponent, NamedPipe, PageHeader],
  template: `
    <ion-header [heading]="data() ? (data()?.deviceName | named) : '添加'" />
    <ion-content>
      @if (view()) {
        @for (group of shownGroups(); track $index) {
          <section class="card padded">
            @if (group.heading) {
              <h2>{{ group.heading }}</h2>
            }
            <app-lines [lines]="group.lines" />
            @if (group.pictures; as pictures) {
              <span class="soft">{{ certificate }}: {{ pictures.length ? '' : '无' }}</span>
              <app-media-display [urls]="pictures" />
            }
          </section>
        }
      } @else {
        @for (group of groups; track group) {
          <app-field-form [below]="$index > 1" [heading]="group.heading" [fields]="group.fields" [draft]="draft" />
        }
      }
    </ion-content>
    @if (!view()) {
      <ion-footer class="actions">
        <button class="main" (click)="confirm()">确定</button>
      </ion-footer>
    }
  `,
  styles: `
    section {
      display: grid;
      gap: var(--gap);
    }
  `,
})
export class MaintenancePage {
  readonly page = inject<Page<Maintenance>>(Page);
  readonly data = input<Maintenance>();
  /** Whether the page is read-only. */
  readonly view = input(false);

  private readonly util = inject(UtilService);

  protected readonly groups = GROUPS;
  protected readonly certificate = CERTIFICATE.label;
  /**
   * Without an entry, the start has no `record`, which is what makes the health field begin with
   * "YES". For an entry, the day becomes a full timestamp, such as "2026-09-01T00:00:00.000Z" for
   * "2026-09-01", while an empty date stays empty.
   */
  protected readonly draft = new Draft(() => {
    const entry = this.data();
    if (!entry) return {};
    const { deviceId, deviceName, maintainDate } = entry;
    return {
      record: { ...entry, maintainDate: maintainDate && `${maintainDate}T00:00:00.000Z` },
      equipment: deviceId ? { id: deviceId, name: deviceName } : undefined,
    };
  });
  /**
   * `pictures` is false for groups without the certificate field, and the template then skips that
   * part. An empty list still counts as true there, so a missing certificate is shown as "无".
   */
  protected readonly shownGroups = computed(() => {
    const entry = this.data() ?? {};
    return GROUPS.map(({ heading, fields }) => ({
      heading,
      lines: fields
        .filter((field) => field !== CERTIFICATE)
        .map((field): Line => [field === DAY ? '日期' : field.label, field.textOf(entry) || '无']),
      pictures: fields.includes(CERTIFICATE) && (this.data()?.fileUrls ?? []),
    }));
  });

  /**
   * The page stays open until the check has passed, so the caller gets an entry only after that.
   */
  protected async confirm(): Promise<void> {
    const ready = await this.page.readyToSend(
      () => this.draft.check(FIELDS),
      (problem) => this.util.presentToast(problem),
    );
    if (ready) await this.page.close(this.entered());
  }

  /**
   * A newly chosen device gets a name joined from its parts: "饮水机", "YS-001" and "一楼" give
   * "饮水机-YS-001-一楼". The device from the start already has such a joined name and keeps it, as
   * joining again would append further dashes. Both fields after the spread must stay there to
   * override the draft's values.
   */
  private entered(): Maintenance {
    const stored = this.draft.start().equipment;
    const unit = this.draft.of(DEVICE)();
    return {
      ...(this.draft.body(FIELDS) as Maintenance),
      deviceName: unit === stored ? unit?.name : [unit?.name, unit?.code, unit?.area?.name].join('-'),
      fileUrls: this.draft.of(CERTIFICATE)(),
    };
  }
}
