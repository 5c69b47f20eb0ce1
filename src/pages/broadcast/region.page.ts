import { ChangeDetectionStrategy, Component } from '@angular/core';
import { PageHeader } from '../../components/page-header.component';

/** Where broadcasts go. */
@Component({
  selector: 'app-broadcast-region-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader],
  template: `<ion-header heading="选择区域" />`,
})
export class BroadcastRegionPage {}
