/*
 * Shows the maintenance record of one semester and lets the user edit, save and submit its
 * entries. An existing record is loaded in two steps, first the record and then its entries; for a
 * new one, the user chooses a semester, and the page looks up whether the school already has a
 * record for it. Edits stay in `entries` until the user submits, or agrees to save on leaving, and
 * LedgerService.store then merges them with the stored ones. The page and the service share
 * `work`, so a repeated attempt knows what was sent before and whether the record exists by now.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import { readOnlyText, choiceFromList } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page, whenNotificationTapped } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { refusedBecause, type Reply } from '../../core/requests/api.service';
import { sameId } from '../../core/texts/texts';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Entries, Maintenance } from './entries';
import { ALREADY_REPORTED, LedgerService, type Ledger, type LedgerBody, type LedgerWork } from './ledger.service';

/**
 * A successful reply for loaders that have no id to ask about, so that a new record doesn't end in
 * an error state.
 */
const NOTHING = { ok: true, data: undefined } as const;

/** The maintenance record of a semester. Without an `id`, the user creates a new one. */
@Component({
  selector: 'app-ledger-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldForm, IonContent, IonFooter, LoadStateComponent, NamedPipe, PageHeader],
  template: `
    <ion-header [heading]="id() ? ledger.data()?.name || '消毒维保上报' : '上报新记录'" />
    <ion-content>
      @if (!id() || ledger.data()) {
        <app-field-form heading="基本信息" [fields]="basicFields()" [draft]="draft" />
        <section class="card">
          <h2 class="block required">设施设备消毒维保信息</h2>
          @for (entry of entries(); track entry) {
            <div class="entry">
              <button
                class="row"
                [class.opens]="isReported()"
                [disabled]="!isReported() && !isEditable()"
                (click)="open(entry)"
              >
                <span>{{ $index + 1 }}.</span>
                <span class="grow">
                  {{ entry.deviceName | named }}
                  <small class="soft">{{ entry.maintainDate }}</small>
                </span>
              </button>
              @if (isEditable()) {
                <button class="link" (click)="remove(entry)">删除</button>
                <button class="link" (click)="open(entry)">编辑</button>
              }
            </div>
          }
          @if (id() && !storedEntries.data()) {
            <app-load-state [of]="storedEntries" />
          } @else if (isEditable()) {
            <div class="block"><button class="second" (click)="add()">添加</button></div>
          } @else if (!entries().length) {
            <p class="block soft">没有数据</p>
          }
        </section>
      } @else {
        <app-load-state [of]="ledger" />
      }
    </ion-content>
    @if (isEditable()) {
      <ion-footer class="actions">
        <button class="main" [disabled]="send.busy()" (click)="submit()">提交</button>
      </ion-footer>
    }
  `,
  styles: `
    .entry {
      display: flex;
      align-items: center;
      border-top: 1px solid var(--line);
    }
    .row {
      flex: 1;
    }
    .link {
      flex: none;
      padding: 0 10px;
    }
    small {
      display: block;
      font-size: var(--small);
    }
  `,
})
export class LedgerPage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input<string>();

  private readonly ledgers = inject(LedgerService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly ledger = loaded(
    () => this.id(),
    async (id): Promise<Reply<Ledger | undefined>> => (id ? this.read(id) : NOTHING),
  );
  /**
   * Waits for the record: until that is read, the key is undefined and the loader returns NOTHING.
   */
  protected readonly storedEntries = loaded(
    () => this.ledger.data() && this.id(),
    async (id): Promise<Reply<Entries | undefined>> => (id ? this.ledgers.entries(id) : NOTHING),
  );
  /**
   * The user's working copy. It falls back to the stored entries whenever those are loaded anew,
   * which discards local edits, so nothing may trigger a reload while there are unsaved changes.
   */
  protected readonly entries = linkedSignal(() => this.storedEntries.data() ?? []);
  private readonly hasChanges = signal(false);

  /**
   * An existing record keeps its semester, so the list stays empty and `chosenSemester` undefined.
   */
  private readonly semesters = loaded(
    () => this.id(),
    async (id) => (id ? { ok: true, data: [] } : this.ledgers.semesters()),
  );
  private readonly semesterField = choiceFromList('semesterId', '学期', this.semesters, {
    missing: '请选择学期',
    placeholder: '请选择',
  });
  protected readonly draft = new Draft();
  private readonly chosenSemester = computed(() => {
    const id = this.draft.of(this.semesterField)();
    return this.semesters.data()?.find((one) => sameId(one.id, id));
  });
  /** Undefined until the service has created the record. */
  private readonly recordId = linkedSignal(() => this.id());
  /** The record that the school already has for the chosen semester. */
  private readonly existing = loaded(
    () => !this.recordId() && this.chosenSemester() && this.draft.of(this.semesterField)(),
    async (id) => (id ? this.ledgers.ofSemester(id) : NOTHING),
  );

  /**
   * The stored name wins. For a new record, the name is built from the semester: "2026秋" gives
   * "2026秋饮用水设备消毒维保记录". It is empty until a semester is chosen.
   */
  private readonly name = computed(() => {
    const semester = this.chosenSemester();
    return this.ledger.data()?.name ?? (semester ? `${semester.name ?? ''}饮用水设备消毒维保记录` : '');
  });
  private readonly semesterNameField = readOnlyText(
    '学期',
    () => (this.ledger.data()?.semesterName ?? this.chosenSemester())?.name ?? '',
  );
  private readonly recordNameField = readOnlyText('名称', () => this.name());
  /**
   * The choice turns into plain text as soon as the service has created or found the record, even
   * if the submission itself then failed. Otherwise the user could pick another semester for a
   * record that already exists.
   */
  protected readonly basicFields = computed(() => [
    this.recordId() ? this.semesterNameField : this.semesterField,
    this.recordNameField,
  ]);

  protected readonly isReported = computed(() => this.ledger.data()?.reportState === 'REPORTED');
  /**
   * Asks for `id`, not `recordId`: a page opened for a new record stays editable after the record
   * has been created, so a failed submission can be repeated.
   */
  protected readonly isEditable = computed(() => {
    if (!this.id()) return true;
    // A reload would overwrite changes that the user makes meanwhile.
    const isLoaded = !!this.storedEntries.data() && !this.ledger.loading();
    return isLoaded && !this.isReported() && this.profile.checkPermission('waterSecurityReport:report');
  });
  /**
   * For a new record, a chosen semester alone counts as unsaved, unless the school already has a
   * record for it. For an existing one, only edits to the entries count.
   */
  private readonly isUnsaved = computed(() => {
    if (this.recordId()) return this.hasChanges();
    return !!this.entries().length || (!!this.chosenSemester() && !this.existing.data());
  });

  /**
   * `id` is the page's own signal, so the page reacts when the service sets it. `original` must
   * stay separate from `entries`, because the merge compares the two to find the user's changes.
   * `sentVersions` grows with each attempt and has to live as long as the page.
   */
  private readonly work: LedgerWork = {
    id: this.recordId,
    original: linkedSignal(() => this.storedEntries.data() ?? []),
    sentVersions: [],
  };
  protected readonly send = action((how: 'save' | 'submit') => this.ledgers.store(how, this.body(), this.work), {
    cover: (how) => (how === 'submit' ? '提交中' : '保存中'),
    changes: 'security-ledger',
    // A draft closes the page at once. After a submission, the list first shows the entries as
    // they were sent, including those merged in from colleagues, and the page closes two seconds
    // later.
    done: (saved, how) => {
      if (how === 'save') return this.page.close();
      this.entries.set(saved);
      this.util.presentToast('提交成功');
      return this.page.closeSoon(undefined, 2000);
    },
  });

  constructor() {
    preloadPages(() => ['WaterSafetyEquipPage', this.isEditable() ? 'EquipmentSelectListPage' : null]);
    // Passing undefined withdraws the question once nothing is unsaved.
    effect(() => this.page.askBeforeLeaving(this.isUnsaved() ? () => this.mayLeave() : undefined));
    // Tells the user right after the choice of a semester that it is taken, or that the lookup
    // failed. `untracked` keeps signals read while showing the toast from running the effect
    // again.
    effect(() => {
      const problem = this.existing.data() ? ALREADY_REPORTED : this.existing.message();
      untracked(() => this.util.presentToast(problem));
    });
    whenNotificationTapped(() => {
      if (!this.isUnsaved()) void this.ledger.reload();
    });
  }

  protected add(): void {
    if (!this.recordId() && !this.chosenSemester()) this.util.presentToast('请先选择学期');
    else if (this.existing.data()) this.util.presentToast(ALREADY_REPORTED);
    else void this.open();
  }

  /**
   * Opens an entry, or an empty form without `data`. Entries are matched by object identity, so
   * two with equal content stay distinct. With [a, b], editing b gives [a, b2], and adding c gives
   * [c, a, b].
   */
  protected async open(data?: Maintenance): Promise<void> {
    const entered = await this.nav.open('WaterSafetyEquipPage', { data, view: this.isReported() });
    if (!entered) return;
    this.hasChanges.set(true);
    this.entries.update((entries) =>
      data ? entries.map((entry) => (entry === data ? entered : entry)) : [entered, ...entries],
    );
  }

  protected async remove(entry: Maintenance): Promise<void> {
    if (!(await this.util.askYesOrNo('是否删除'))) return;
    this.hasChanges.set(true);
    this.entries.update((entries) => entries.filter((one) => one !== entry));
  }

  /**
   * Shows only the first problem, in the order semester, existing record, missing entries. The
   * first two can't occur once `recordId` is set, because the semester is then fixed and
   * `existing` is no longer looked up.
   */
  protected async submit(): Promise<void> {
    const problem =
      (!this.recordId() && this.draft.check([this.semesterField])) ||
      (this.existing.data() && ALREADY_REPORTED) ||
      (!this.entries().length && '请添加维保信息');
    if (problem) return this.util.ionAlert(problem);
    const sure = await this.util.askYesOrNo('是否确认提交？', { header: '确认提交' });
    // A tapped notification may have reloaded the record meanwhile.
    if (sure && this.isEditable()) await this.send.run('submit');
  }

  /**
   * Only a clear "no" lets the user leave. After "yes", the page stays open while the draft is
   * being saved, and `done` closes it; if saving fails, the entries are still there.
   */
  private async mayLeave(): Promise<boolean> {
    const wantsToSave = await this.util.askYesOrNo('已经填写数据，是否保存？');
    if (wantsToSave) void this.send.run('save');
    return wantsToSave === false;
  }

  /**
   * A refusal and a successful reply without a record both count as not found. Of the other
   * failures, those with a status from 400 get the message about permissions, while the rest keep
   * their own.
   */
  private async read(id: string): Promise<Reply<Ledger>> {
    const reply = await this.ledgers.read(id);
    if (reply.ok && reply.data) return { ok: true, data: reply.data };
    const notFound = refusedBecause('记录查询失败或已被删除');
    if (reply.ok || reply.refused) return notFound;
    return reply.status >= 400 ? { ...reply, message: '暂无权限，请联系管理员配置权限' } : reply;
  }

  /**
   * `ledger` stays empty on a page opened without an `id`, even after the record has been created.
   * The semester and name then still come from the draft.
   */
  private body(): LedgerBody {
    const ledger = this.ledger.data();
    const entries = this.entries();
    if (ledger) return { semesterId: ledger.semesterId, name: ledger.name, entries };
    return { semesterId: this.draft.of(this.semesterField)(), name: this.name(), reportState: 'NEW', entries };
  }
}
