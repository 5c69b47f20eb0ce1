import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { Avatar } from '../../components/avatar.component';
import { ColouredText } from '../../components/coloured-text.component';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Summary } from './category';

/** One find of a search. */
@Component({
  selector: 'app-entry-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, ColouredText, NamedPipe],
  template: `
    @let about = summary();
    <button class="row opens" [class.free]="!height()" (click)="opened.emit()">
      <app-avatar [src]="about.picture" />
      <span class="grow">
        <strong class="cut">{{ name() | named }}</strong>
        @for (line of about.lines; track $index) {
          <span class="line soft">
            @if (isText(line)) {
              {{ line }}
            } @else {
              <app-coloured-text [pieces]="line" />
            }
          </span>
        }
      </span>
      <span class="end soft small">
        @if (about.badge) {
          <span class="tag">{{ about.badge }}</span>
        }
        {{ about.end }}
      </span>
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      height: 100%;
      padding-block: 0;
      border-bottom: 1px solid var(--line);
      background: var(--surface);
      line-height: 22px;
    }
    .free {
      padding-block: 10px;
    }
    app-avatar {
      font-size: 20px;
    }
    strong {
      display: block;
      font-size: 17px;
    }
    .line {
      display: block;
      font-size: 15px;
    }
    .row:not(.free) .line {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .end {
      display: grid;
      flex: none;
      justify-items: end;
      max-width: 40%;
    }
    .opens::after {
      margin-inline-start: 0;
    }
  `,
  host: { '[style.height.px]': 'height() || null' },
})
export class EntryRow {
  readonly name = input<string>();
  readonly summary = input.required<Summary>();
  /** In pixels; 0 for as high as it takes. */
  readonly height = input(0);
  readonly opened = output();

  protected readonly isText = (line: Summary['lines'][number]): line is string => typeof line === 'string';
}
