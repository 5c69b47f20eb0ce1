import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { AudioPlayComponent } from '../../components/voice/audio-play.component';
import { AudioRecordComponent, type VoiceNote } from '../../components/voice/audio-record.component';
import { PHONE_APP } from '../../core/device/phone-app';
import { UtilService } from '../../core/dialogs/util.service';
import { SettingService } from '../../core/setting.service';

interface Row {
  name: string;
  groupname: string;
  url: string;
}

const SAMPLE = { id: '1001', name: '林晓', gender: 'male' };
const OTHER_SAMPLE = { id: '1002', name: '周宁', gender: 'female' };

/** Page to test the phone's storage: the database, the key-value store and the web storage. */
@Component({
  selector: 'app-records-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AudioPlayComponent, AudioRecordComponent, IonContent, PageHeader],
  template: `
    <ion-header heading="recordsManage" />
    <ion-content>
      @for (group of groups(); track $index) {
        <div class="card">
          <h2 class="block" (contextmenu)="$event.preventDefault(); removeGroup(group.name)">{{ group.name }}</h2>
          @for (row of group.rows; track $index) {
            <div class="row">
              <span class="grow">{{ row.name }}</span>
              <app-audio-play [url]="row.url" />
            </div>
          }
        </div>
      }
      <div class="buttons">
        <button class="second" (click)="addGroup()">新建分组</button>
        <button class="second" (click)="showRows()">显示数据</button>
        <button class="second" (click)="run('查询成功', 'SELECT * FROM records')">查询</button>
        <button class="second" (click)="insert()">插入</button>
        <button class="second" (click)="run('删除数据成功', deleteSql)">删除</button>
        <button class="second" (click)="run('删除数据库成功', 'DROP TABLE IF EXISTS records')">删除数据库</button>
        <app-audio-record label="按住录音" unlimited [(note)]="note" (noteChange)="keep($event)" />
        <button class="second" (click)="store({ ...stored(), ...other })">保存</button>
        <button class="second" (click)="store({ ...stored(), id: '1003' })">修改</button>
        <button class="second" (click)="store()">清除</button>
        <button class="second" (click)="print()">显示</button>
      </div>
    </ion-content>
  `,
  styles: `
    .buttons {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--gap);
      padding: var(--edge);
      background: var(--surface);
    }
    app-audio-record {
      grid-column: 1 / -1;
    }
  `,
})
export class RecordsPage {
  private readonly phoneApp = inject(PHONE_APP);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);

  protected readonly other = OTHER_SAMPLE;
  protected readonly deleteSql = "DELETE FROM records WHERE name IN ('test1', 'test2')";
  protected readonly groups = signal<{ name: string; rows: Row[] }[]>([]);
  protected readonly note = signal<VoiceNote | undefined>(undefined);
  private record: Row = { name: '', groupname: '', url: '' };

  constructor() {
    this.store(SAMPLE);
    this.print();
  }

  protected async addGroup(): Promise<void> {
    const name = await this.util.askForText('分组', '', { header: '新建分组' });
    if (name === undefined) return;
    if (!name) return this.util.presentToast('请完善信息');
    await this.writeGroups([...(await this.readGroups()), name]);
    this.util.presentToast(`创建分组${name}`);
  }

  protected async removeGroup(name: string): Promise<void> {
    await this.writeGroups((await this.readGroups()).filter((one) => one !== name));
  }

  protected async showRows(): Promise<void> {
    const names = await this.readGroups();
    const rows = names.map((name) => this.run('', 'SELECT * FROM records WHERE groupname = ?', [name]));
    const found = await Promise.all(rows);
    this.groups.set(names.map((name, index) => ({ name, rows: found[index] ?? [] })));
  }

  protected async insert(): Promise<void> {
    const { name, groupname, url } = this.record;
    await this.run('插入数据成功', 'INSERT INTO records VALUES (?, ?, ?)', [name, groupname, url]);
  }

  protected async keep(note?: VoiceNote): Promise<void> {
    if (!note) return;
    const name = await this.util.askForText('录音名', '', { header: '信息' });
    const groupname = name && (await this.util.askForText('分组', '', { header: '信息' }));
    this.note.set(undefined);
    if (groupname === undefined) return;
    if (!name || !groupname) return this.util.presentToast('请完善信息');
    this.record = { name, groupname, url: note.url };
    await this.insert();
  }

  protected async run(done: string, sql: string, values: string[] = []): Promise<Row[] | undefined> {
    try {
      const rows = await (await this.setting.database).query<Row>(sql, values);
      this.util.presentToast(done);
      return rows;
    } catch (error) {
      this.util.presentToast(String(error));
      return undefined;
    }
  }

  protected stored(): object {
    return JSON.parse(localStorage.getItem('test') || '{}');
  }

  protected store(user?: object): void {
    localStorage.setItem('test', user ? JSON.stringify(user) : '');
  }

  protected print(): void {
    console.debug(this.stored());
  }

  private async readGroups(): Promise<string[]> {
    return ((await (await this.phoneApp()).read('group')) as string[] | null) ?? [];
  }

  private async writeGroups(names: string[]): Promise<void> {
    await (await this.phoneApp()).write('group', names);
  }
}
