import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PreviewService } from '../../components/media/preview.service';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Named } from '../../components/rows/named.component';
import { whenNotificationTapped } from '../../core/navigation/page';
import { AttendanceType } from '../../core/texts/code-tables';
import { withWeekday } from './month-kinds';
import { MonthsService } from './months.service';
import { StateTag } from './state-tag.component';

@Component({
  selector: 'app-punch-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, Named, PageHeader, StateTag],
  template: `
    <ion-header heading="考勤详情" />
    <ion-content>
      @if (punch.data(); as punch) {
        <div class="card">
          <div class="row">
            <app-named [picture]="punch.user?.photo || punch.user?.profile?.avatar" [name]="punch.user?.name">
              {{ place() }}
            </app-named>
          </div>
        </div>
        @if (punch.attendanceRecord; as record) {
          <div class="card">
            @if (photo(); as url) {
              <button class="photo" aria-label="打卡照片" (click)="preview.show([url])">
                <img alt="" [src]="url" (error)="photo.set(undefined)" />
              </button>
            }
            <div class="row">{{ withWeekday(record.attendanceDate) }}</div>
            <div class="row">
              <app-state-tag [status]="record.attendanceStatus" />
              {{ types[record.attendanceType ?? -1] }}
              <strong class="value">{{ record.attendanceTime }}</strong>
            </div>
          </div>
        }
      } @else {
        <app-load-state [of]="punch" />
      }
    </ion-content>
  `,
  styles: `
    .photo {
      display: block;
      width: 100%;
      padding: 0;
      border-radius: 0;
    }
    img {
      display: block;
      width: 100%;
      min-height: 200px;
      max-height: 60vh;
      object-fit: contain;
    }
    .row {
      flex-wrap: wrap;
    }
    strong {
      font-size: 22px;
      white-space: nowrap;
    }
  `,
})
export class PunchDetailPage {
  readonly id = input.required<string>();

  private readonly months = inject(MonthsService);
  protected readonly preview = inject(PreviewService);
  protected readonly types = AttendanceType;
  protected readonly withWeekday = withWeekday;

  protected readonly punch = loaded(this.id, (id) => this.months.punch(id));
  /** Undefined if the image fails to load. */
  protected readonly photo = linkedSignal(() => this.punch.data()?.attendanceRecord?.attendanceImageUrl);
  protected readonly place = computed(() => {
    const { user, attendanceRecord } = this.punch.data() ?? {};
    if (attendanceRecord?.userType === 'student') return `${user?.grade?.name ?? ''}${user?.classRoom?.name ?? ''}`;
    return attendanceRecord?.userType === 'staff' ? user?.organizations?.[0]?.name : '';
  });

  constructor() {
    whenNotificationTapped(() => void this.punch.reload());
  }
}
