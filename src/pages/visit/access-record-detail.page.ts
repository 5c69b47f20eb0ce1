/*
 * Renders one fixed gate record as pairs of label and value, with a paragraph of remarks below.
 * The page has no inputs and loads nothing, so it shows the same record whichever entry was
 * tapped.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines, type Line } from '../../components/records/lines.component';

/** Sample data: no service provides gate records yet. */
@Component({
  selector: 'app-access-record-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, Lines, PageHeader],
  template: `
    <ion-header heading="出入详情" />
    <ion-content>
      <app-lines class="card padded" [lines]="lines" />
      <section class="card padded">
        <h2>其他信息：</h2>
        <p>上学时间正常进入校园，随身物品无异常。</p>
      </section>
    </ion-content>
  `,
  styles: `
    app-lines {
      display: block;
    }
  `,
})
export class AccessRecordDetailPage {
  /**
   * The label comes first in each pair, then its value.
   */
  protected readonly lines: readonly Line[] = [
    ['状态', '进入校园'],
    ['姓名', '顾雨桐'],
    ['时间', '2026年12月30日 07:38'],
    ['地点', '学校东门'],
    ['设备', 'IC卡'],
  ];
}
