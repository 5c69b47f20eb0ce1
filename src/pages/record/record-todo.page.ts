import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { scanOutline } from 'ionicons/icons';
import { ListContent } from '../../components/list-content.component';
import { PageHeader } from '../../components/page-header.component';
import { pagedList } from '../../components/paged-list';
import { Tabs } from '../../components/tabs.component';
import { idle } from '../../core/idle';
import { NavService } from '../../core/nav.service';
import { Page } from '../../core/page';
import { ProfileService } from '../../core/profile.service';
import { Sent, whenSent } from '../../core/sent';
import { RowOf } from '../../directives/row-of.directive';
import { kindOf } from './kinds';
import { RecordRow, rowHeight } from './record-row.component';
import { RecordService, type SchoolRecord } from './record.service';
import { ReportButtons } from './report-buttons.component';
import { reporting } from './reporting';

/** The records of all the user's schools that wait for a step of the user. */
@Component({
  selector: 'app-record-todo-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, ListContent, PageHeader, RecordRow, ReportButtons, RowOf, Tabs],
  templateUrl: './record-todo.page.html',
})
export class RecordTodoPage {
  readonly kind = input.required({ transform: kindOf });
  /** Rows open the page that takes all the stages left at once. */
  readonly isQuick = input(false);

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(RecordService);

  protected readonly tab = linkedSignal(() => this.kind().todo[0]!);
  protected readonly counts = signal<readonly number[]>([]);
  protected readonly list = pagedList(
    () => this.tab().states,
    (states, page) => this.records.todo(this.kind(), states, page),
  );
  protected readonly reporting = reporting(this.kind);
  protected readonly isOneSchool = this.profile.isOneSchool;
  protected readonly rowHeight = computed(() => rowHeight(!this.isOneSchool()));
  protected readonly own = computed(() => this.profile.relationArr().map(({ domainUserId }) => domainUserId));

  constructor() {
    addIcons({ scanOutline });
    const [page, sent] = [inject(Page), inject(Sent)];
    effect(() => {
      sent.count(this.kind().id);
      // The list comes first.
      if (page.shown()) void idle(200).then(() => this.count());
    });
    whenSent(
      () => this.kind().id,
      () => void this.list.reload(),
    );
  }

  protected async open({ id, domain }: SchoolRecord): Promise<void> {
    await this.profile.changeDomain(domain);
    const { page, quick } = this.kind();
    await this.nav.push(this.isQuick() && quick ? `${quick.page}DetailQuickPage` : `${page}DetailPage`, { id });
  }

  protected async reload(): Promise<void> {
    await Promise.all([this.list.reload(), this.count()]);
  }

  private async count(): Promise<void> {
    const totals = await Promise.all(this.kind().todo.map(({ states }) => this.records.countTodo(this.kind(), states)));
    this.counts.update((held) => totals.map((total, tab) => total ?? held[tab] ?? 0));
  }
}
