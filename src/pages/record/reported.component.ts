/*
 * Displays what was reported: the reporter with the time, then images, voice and text lines, and a
 * separate block for the device. The kind determines the text lines through `reportLines`, and
 * parts without data are left out. The component only reads its inputs, except that it asks
 * `MembersService` to load the reporter.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { Lines } from '../../components/records/lines.component';
import { Member } from '../../components/rows/member.component';
import { AudioPlayComponent } from '../../components/voice/audio-play.component';
import { MembersService } from '../../core/school/members.service';
import { DeviceBlock } from './device-block.component';
import { reportLines, type RecordKind } from './record-kind';
import type { SchoolRecord } from './record.service';

/** The content of a report, with the reporter and the device. */
@Component({
  selector: 'app-reported',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AudioPlayComponent, DatePipe, DeviceBlock, Lines, MediaDisplayComponent, Member],
  template: `
    <div class="card padded">
      <app-member [id]="record().createBy ?? ''" [name]="record().creator?.name ?? '游客'">
        <time>{{ record().createTime | date: 'yyyy-MM-dd HH:mm' }}</time>
      </app-member>
      @if (record().images; as images) {
        <app-media-display [urls]="images" />
      }
      @if (record().audio; as audio) {
        <app-audio-play [url]="audio" />
      }
      <app-lines [lines]="lines()" />
    </div>
    @if (record()['deviceId'] || record()['deviceItem']) {
      <app-device-block [deviceId]="record()['deviceId']" [unit]="record()['deviceItem']" />
    }
  `,
  styles: `
    div {
      display: grid;
      gap: var(--gap);
    }
  `,
})
export class Reported {
  readonly kind = input.required<RecordKind>();
  readonly record = input.required<SchoolRecord>();

  /**
   * Recomputed when the kind or the record changes, so an updated record shows its new values
   * without further code.
   */
  protected readonly lines = computed(() => reportLines(this.kind(), this.record()));

  constructor() {
    const members = inject(MembersService);
    // An effect is needed because `record` has no value yet in the constructor. It runs again for
    // each new record.
    effect(() => {
      const { createBy } = this.record();
      // Guests have no member id, so there is nothing to load. The template then shows the
      // creator's name or the guest label.
      if (createBy) void members.load([createBy]);
    });
  }
}
