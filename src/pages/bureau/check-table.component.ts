/*
 * Shows a check table as one section per part and lets the user answer it in place. Each part
 * becomes a flat list of rows, cut into stretches that `WhenNear` renders on demand. Answers are
 * written straight into the signals of the table, so there are no outputs. The table's
 * `scrollTarget` controls two steps: its stretch is asked to render at once, and the element
 * marked with `data-target` is then scrolled to.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  computed,
  inject,
  input,
  untracked,
} from '@angular/core';
import { scrollAndHighlight } from '../../components/fields/scroll-and-highlight';
import { WhenNear, stretchesOf } from '../../components/lists/when-near.component';
import { waitForUploads } from '../../components/media/uploads';
import type { CheckEntry } from './check-entry';
import { CheckEntryBox } from './check-entry.component';
import type { CheckPart, CheckTable } from './check-table';

/** An entry, the title of a group of entries, or the school's note on a part (`selfCheck`). */
interface Row {
  /**
   * `rows` sets exactly one of these fields per row. The template tests `entry`, then `selfCheck`,
   * and treats what is left as a title.
   */
  title?: string;
  entry?: CheckEntry;
  selfCheck?: CheckPart;
}

/** The number of rows that are rendered together: about one screen. */
const ROWS_TOGETHER = 6;
/** The approximate height of a row, in pixels. */
const ROW_HEIGHT = 118;

/** Tables can be long, so rows are only rendered when they come near the screen. */
@Component({
  selector: 'app-check-table',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CheckEntryBox, WhenNear],
  template: `
    @for (section of sections(); track section.part) {
      <section>
        <h2>{{ section.part.title }}</h2>
        @for (rows of section.stretches; track rows) {
          <app-when-near [height]="rows.length * rowHeight" [renderNow]="hasTarget(rows)">
            <ng-template>
              @for (row of rows; track row) {
                @if (row.entry; as entry) {
                  <app-check-entry
                    [entry]="entry"
                    [readOnly]="readOnly()"
                    [attr.data-target]="entry === table().scrollTarget() || null"
                  />
                } @else if (row.selfCheck; as selfCheck) {
                  @if (readOnly()) {
                    <p class="card padded"><span class="soft">自查情况:</span> {{ selfCheck.note() }}</p>
                  } @else {
                    <label class="card padded" [attr.data-target]="selfCheck === table().scrollTarget() || null">
                      <span [class.required]="selfCheck.needsNote">自查情况</span>
                      <textarea
                        rows="2"
                        placeholder="请填写自查过程和发现的问题"
                        [value]="selfCheck.note()"
                        (input)="selfCheck.note.set($any($event.target).value)"
                      ></textarea>
                    </label>
                  }
                } @else {
                  <h3>{{ row.title }}</h3>
                }
              }
            </ng-template>
          </app-when-near>
        }
      </section>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    h2 {
      position: sticky;
      z-index: 1;
      top: 0;
      padding: 8px var(--edge);
      background: var(--ground);
      font-weight: 600;
    }
    h2:empty {
      display: none;
    }
    h3 {
      padding: 8px var(--edge) 0;
      color: var(--text-soft);
    }
    label {
      display: grid;
      gap: 8px;
    }
    textarea {
      min-height: 64px;
    }
    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class CheckTableView {
  readonly table = input.required<CheckTable>();
  readonly readOnly = input(false, { transform: booleanAttribute });

  /**
   * The template multiplies this by the rows in a stretch, so 6 rows give a height of 6 * 118 =
   * 708 pixels.
   */
  protected readonly rowHeight = ROW_HEIGHT;
  protected readonly sections = computed(() =>
    this.table().parts.map((part) => ({ part, stretches: stretchesOf(this.rows(part), ROWS_TOGETHER) })),
  );

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // This has to run after rendering, because `data-target` is only in the DOM once the template
    // has reacted to the new target. Setting the same target again also runs it, since that signal
    // treats no two values as equal.
    afterRenderEffect(() => {
      const row = this.table().scrollTarget() && host.querySelector('[data-target]');
      if (row) scrollAndHighlight(row);
    });
    // A finding doesn't know its entry, so the entry is found by comparing its `danger` by
    // identity.
    waitForUploads(
      () => this.table().findings(),
      (finding) => this.table().scrollTarget.set(this.table().entries.find(({ danger }) => danger() === finding)),
    );
  }

  protected hasTarget(rows: readonly Row[]): boolean {
    const target = this.table().scrollTarget();
    // Without the check for a target, a title row, which has neither `entry` nor `selfCheck`,
    // would match an `undefined` target.
    return !!target && rows.some(({ entry, selfCheck }) => target === (entry ?? selfCheck));
  }

  private rows(part: CheckPart): Row[] {
    const rows = part.groups.flatMap(({ title, entries }): Row[] => [
      ...(title ? [{ title }] : []),
      ...entries.map((entry) => ({ entry })),
    ]);
    // The note comes last, and is left out if it is empty and can't be edited. It is read
    // untracked because a dependency on it would build new row objects on a change, and the
    // template tracks rows by identity.
    return this.readOnly() && !untracked(part.note) ? rows : [...rows, { selfCheck: part }];
  }
}
