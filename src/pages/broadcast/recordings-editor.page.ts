/*
 * Lists the recordings so that they can be renamed or deleted. Both operations ask first, then
 * send the request through an `action`, and after success update the row in the list instead of
 * loading everything again. A refused load is passed to `closeWhenRefused()`.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { action } from '../../core/requests/action';
import { sameId } from '../../core/texts/texts';
import { RowOf } from '../../directives/row-of.directive';
import { BroadcastService, pieceOf, type Recording } from './broadcast.service';
import { PieceFacts } from './piece-facts.component';
import { shortName } from './texts';

@Component({
  selector: 'app-recordings-editor-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListContent, PageHeader, PieceFacts, RowOf],
  template: `
    <ion-header heading="录音管理" />
    <ion-content list empty="" end="">
      @if (list.restarts()) {
        <p class="row">
          <strong>默认分组</strong>
          <span class="soft small">{{ list.rows().length }}首</span>
        </p>
      }
      <ng-template [rowOf]="list" let-one>
        <div class="row">
          <app-piece-facts [piece]="pieceOf(one)" />
          <button class="link" (click)="askName(one)">重命名</button>
          <button class="link" (click)="askRemoval(one)">删除</button>
        </div>
      </ng-template>
    </ion-content>
  `,
  styles: `
    .row {
      gap: 8px;
      background: var(--surface);
    }
  `,
})
export class RecordingsEditorPage {
  private readonly broadcast = inject(BroadcastService);
  private readonly util = inject(UtilService);

  protected readonly pieceOf = pieceOf;
  /**
   * Adapts a request that returns all recordings at once to the paged list.
   */
  protected readonly list = pagedList(
    () => undefined,
    async () => {
      const reply = await this.broadcast.recordings();
      // The total equals the number of rows, so 3 recordings give a total of 3 and the first page
      // is also the last. A failed reply is passed on unchanged.
      return reply.ok ? { ok: true, data: { rows: reply.data, total: reply.data.length } } : reply;
    },
  );

  private readonly rename = action(
    (recording: Recording, recordName: string) => this.broadcast.rename(recording, recordName),
    {
      done: (_, recording, recordName) => {
        // Replaces the row by a copy with the new name, which leaves the other fields as they
        // were. The original object identifies the row to change.
        this.list.change(recording, { ...recording, recordName });
        this.util.presentToast('重命名成功');
      },
    },
  );
  private readonly remove = action((recording: Recording) => this.broadcast.remove(recording), {
    done: (_, { id }) => {
      // Finds the row by its ID rather than by object, because `change()` puts a new object in the
      // list after a rename.
      this.list.drop((one) => sameId(one.id, id));
      this.util.presentToast('删除成功');
    },
  });

  constructor() {
    closeWhenRefused(this.list);
  }

  protected async askName(recording: Recording): Promise<void> {
    const question = { header: '重命名', message: '请输入新的名称' };
    // Offers the name without its suffix: "校歌_1693526402" appears as "校歌". The name sent is what
    // the dialog returns, so the suffix isn't added again here.
    const name = await this.util.askForText('录音文件名称', shortName(recording.recordName), question);
    // Undefined means that the question was cancelled, and no request is made.
    if (name !== undefined) await this.rename.run(recording, name);
  }

  protected async askRemoval(recording: Recording): Promise<void> {
    // Shows which recording is meant, because the header is the same for all of them.
    const message = shortName(recording.recordName);
    if (await this.util.ask({ header: '确认删除', message, cancel: '取消', ok: '确认' })) {
      await this.remove.run(recording);
    }
  }
}
