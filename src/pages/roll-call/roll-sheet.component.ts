/*
 * Shows the pupils of a `Roll` with a button for each reason, and a footer with the totals and the
 * submit button. The sheet keeps no marks itself: taps and remarks go straight into the `Roll`
 * that the parent page passes in, and the signals of that object update the rows and the counts.
 * Submitting is left to the parent, which runs an `action` when `submitted` fires. `submitOptions`
 * supplies the shared options for that action.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import type { LoadState } from '../../components/page/loaded';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Roll } from './roll';
import { REASONS, ROLL_CALL, type Pupil } from './roll-call.service';

/** The options of an `action` that submits a roll and closes the page. */
export function submitOptions() {
  // `inject` works only in an injection context, so `submitOptions` must be called while a page is
  // being constructed, for example in a field initializer. Calling it from a click handler would
  // throw.
  const page = inject(Page);
  const util = inject(UtilService);
  return {
    cover: '提交中',
    changes: ROLL_CALL,
    // Runs later, outside the injection context, which is why `page` and `util` are fetched
    // beforehand.
    done: () => {
      util.presentToast('操作成功');
      page.closeSoon(undefined, 2000);
    },
  };
}

/** A class list on which the user marks missing pupils. */
@Component({
  selector: 'app-roll-sheet',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, LoadStateComponent, NamedPipe],
  template: `
    <ion-content>
      @if (roll().pupils().length) {
        <ul class="card">
          @for (pupil of roll().shownPupils(); track pupil.id) {
            @let name = pupil.name | named;
            @let mark = roll().markOf(pupil.id);
            <li [class]="mark && colours[mark.state]">
              @if (mark) {
                <button class="name" [attr.aria-label]="name + ' 备注 ' + mark.remark" (click)="remark(pupil)">
                  <strong>{{ name }}</strong>
                  <span class="cut"
                    >备注
                    @if (mark.remark) {
                      <i></i>{{ mark.remark }}
                    }
                  </span>
                </button>
              } @else {
                <span class="name">{{ name }}</span>
              }
              @for (reason of reasons; track reason.id) {
                <button
                  answer
                  class="reason"
                  [attr.aria-label]="name + ' ' + reason.label"
                  [attr.aria-pressed]="mark?.state === reason.id"
                  (click)="roll().toggleMark(pupil.id, reason.id)"
                >
                  {{ reason.short }}
                </button>
              }
            </li>
          } @empty {
            <li class="soft">没有数据</li>
          }
        </ul>
      } @else {
        <app-load-state [of]="loadState()" />
      }
    </ion-content>
    <ion-footer class="actions">
      @if (roll().pupils().length) {
        <div role="status">
          @if (loadState().message()) {
            <span class="grow problem">{{ loadState().message() }}</span>
            <button class="link" (click)="loadState().reload()">重试</button>
          } @else if (problem()) {
            <span class="problem">{{ problem() }}</span>
          } @else {
            <span class="grow">应到 {{ roll().pupils().length }}，未到 {{ roll().missing().length }}</span>
            @for (count of reasonCounts(); track count.id) {
              <span [class]="count.colour">{{ count.label }} {{ count.number }}</span>
            } @empty {
              <span class="green">全部到校</span>
            }
          }
        </div>
      }
      <button class="main" [disabled]="!ready()" (click)="submitted.emit()">提交</button>
    </ion-footer>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-height: 0;
    }
    ul {
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      gap: 6px;
      min-height: 60px;
      padding: 6px 8px 6px var(--edge);
    }
    li + li {
      border-top: 1px solid var(--line);
    }
    .name {
      flex: 1;
      min-width: 0;
      padding: 0;
      text-align: start;
    }
    .name > * {
      display: block;
    }
    .name span {
      color: var(--colour);
      font-size: var(--small);
    }
    i {
      display: inline-block;
      width: 7px;
      height: 7px;
      margin: 0 5px;
      border-radius: 50%;
      background: var(--red);
    }
    .reason {
      flex: none;
      width: 56px;
      padding: 0;
      background: var(--ground);
    }
    .reason[aria-pressed='true'] {
      background: var(--colour);
      color: #fff;
      font-weight: 600;
    }
    .blue {
      --colour: var(--blue);
      --soft: var(--blue-soft);
    }
    .orange {
      --colour: var(--orange);
      --soft: var(--orange-soft);
    }
    .red {
      --colour: var(--red);
      --soft: var(--red-soft);
    }
    .green {
      --colour: var(--green);
    }
    li[class] {
      background: var(--soft);
    }
    li[class] .reason[aria-pressed='false'] {
      background: var(--surface);
    }
    .actions {
      flex-direction: column;
      gap: 4px;
    }
    [role='status'] {
      display: flex;
      align-items: center;
      gap: var(--gap);
      min-height: 32px;
    }
    [role='status'] span {
      color: var(--colour);
      font-weight: 600;
    }
    .problem {
      --colour: var(--orange);
    }
    /* For phones in landscape orientation or with an open keyboard. */
    @media (max-height: 480px) {
      .actions {
        flex-direction: row;
      }
      .main {
        flex: none;
        width: 112px;
      }
      [role='status'] {
        flex: 1;
      }
      .grow ~ span {
        display: none;
      }
    }
  `,
})
export class RollSheet {
  /**
   * Shared with the parent and changed in place, so the parent reads the user's marks from its own
   * `Roll` when it submits.
   */
  readonly roll = input.required<Roll>();
  /**
   * Without pupils, the load state takes the place of the list. With pupils, its message appears
   * in the footer with a retry button and takes precedence over `problem` and the counts.
   */
  readonly loadState = input.required<LoadState>();
  /** Why the roll can't be submitted. */
  readonly problem = input('');
  /**
   * Only enables the submit button. The pupils can be marked regardless of it.
   */
  readonly ready = input.required<boolean>();
  /**
   * Carries no value, as the parent already holds the roll.
   */
  readonly submitted = output();

  private readonly util = inject(UtilService);
  protected readonly reasons = REASONS;
  /**
   * Gives { 2: 'blue', 3: 'orange', 4: 'red' }. The values are class names from the styles above,
   * where each sets `--colour` and `--soft` for its row, so a new colour in `REASONS` needs a
   * class there too.
   */
  protected readonly colours = Object.fromEntries(REASONS.map(({ id, colour }) => [id, colour]));
  /**
   * Reasons without pupils are dropped, so a full class gives an empty list and the template shows
   * 全部到校. With two pupils in state 2 and one in state 4, the footer shows 病假 2 and 旷课 1.
   */
  protected readonly reasonCounts = computed(() =>
    REASONS.map((reason) => ({ ...reason, number: this.count(reason.id) })).filter(({ number }) => number),
  );

  /**
   * Reached only from the name button of a marked pupil, since a remark is stored as part of a
   * mark.
   */
  protected async remark({ id }: Pupil): Promise<void> {
    // The result decides whether the dialog closes: an Ionic alert stays open if the handler of a
    // button returns false, so the user can correct the text without typing it again.
    const save = ({ remark }: { remark: string }) => {
      // `Roll` trims the text before it checks the length: " 迟到 " is stored as "迟到", whereas " 到 "
      // has one character left and is refused.
      if (this.roll().remark(id, remark)) return true;
      this.util.presentToast('备注的长度必须是2-12个字之间');
      return false;
    };
    await this.util.alert({
      header: '备注',
      inputs: [
        { name: 'remark', type: 'text', placeholder: '选填，2-12字之间', value: this.roll().markOf(id)?.remark },
      ],
      buttons: [
        { text: '取消', role: 'cancel' },
        { text: '确定', handler: save },
      ],
    });
  }

  /**
   * Counts over `missing`, not over the shown rows, so a search doesn't change the totals. Reading
   * the signals here also makes `reasonCounts` follow each change of a mark.
   */
  private count(reason: number): number {
    return this.roll()
      .missing()
      .filter(({ state }) => state === reason).length;
  }
}
