/*
 * Shows a `Finding` as a form or as plain content, and brings it into view on request. What the
 * user enters goes straight into the signals of the `Finding`, and the media and voice components
 * get its upload signals. The component itself holds no input, so nothing entered is lost when the
 * content is rendered only near the screen. The `form` input decides which optional fields the
 * editable version offers, while the readonly version shows whatever content exists.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  inject,
  input,
} from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { scrollAndHighlight } from '../fields/scroll-and-highlight';
import { WhenNear } from '../lists/when-near.component';
import { MediaDisplayComponent } from '../media/media-display.component';
import { MediaPickerComponent } from '../media/media-picker.component';
import { AudioPlayComponent } from '../voice/audio-play.component';
import { AudioRecordComponent } from '../voice/audio-record.component';
import type { Finding, FindingForm } from './finding';

/** Approximate height of an editable finding, in pixels. */
const HEIGHT = 380;

/** Scrolls the component into view when `finding` requests this. */
export function scrollOnRequest(finding: () => Finding | undefined): void {
  // `inject` and `afterRenderEffect` need an injection context, so this function must be called
  // while a component is being constructed.
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  afterRenderEffect(() => {
    const request = finding()?.scrollRequest;
    // Reading the signal here makes the effect run again on the next request. Without a finding
    // there is nothing to scroll.
    const reason = request?.();
    if (!reason) return;
    // Resets the request, because setting a signal to the value it already has notifies nobody: a
    // second request with the same value would go unnoticed. The reset runs the effect once more,
    // and that run ends at the check above.
    request?.set(false);
    // A new finding moves only as far as needed to be visible, and isn't highlighted.
    if (reason === 'new') host.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    else scrollAndHighlight(host);
  });
}

/** The form for a `Finding`. With `readonly`, only shows the content. */
@Component({
  selector: 'app-finding',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AudioPlayComponent, AudioRecordComponent, MediaDisplayComponent, MediaPickerComponent, WhenNear],
  template: `
    <!-- Rendered only near the screen, because a patrol can have hundreds of findings. -->
    <app-when-near [height]="readonly() ? 0 : height"
      ><ng-template>
        @let found = finding();
        @if (form().record; as record) {
          <div class="row">
            <span class="name">上报应用类型:</span>
            <span class="value">{{ record }}</span>
          </div>
        }
        <ng-content />
        @if (!readonly()) {
          <div class="block">
            <textarea
              maxlength="100"
              rows="4"
              [attr.aria-label]="form().placeholder"
              [placeholder]="form().placeholder"
              [value]="found.text()"
              (input)="found.text.set($any($event.target).value)"
            ></textarea>
          </div>
          <div class="block"><app-media-picker [uploads]="found.photos" /></div>
          @if (form().voice) {
            <div class="block voice">
              <span class="soft">语音描述:</span>
              <app-audio-record class="grow" [uploads]="found.voice" />
            </div>
          }
          @if (form().area) {
            <button class="row opens" (click)="selectArea()">
              <span class="name required">隐患区域:</span>
              <span class="value" [class.soft]="!found.area()">{{ found.area()?.name ?? '请选择区域' }}</span>
            </button>
          }
        } @else {
          @let content = found.content();
          @if (content.text) {
            <p class="block">{{ content.text }}</p>
          }
          @if (content.images.length) {
            <div class="block"><app-media-display [urls]="content.images" /></div>
          }
          @if (content.voice; as voice) {
            <div class="block"><app-audio-play [url]="voice.url" [duration]="voice.duration" /></div>
          }
          @if (content.area; as area) {
            <div class="row">
              <span class="name">隐患区域:</span>
              <span class="value">{{ area.name }}</span>
            </div>
          }
        }
      </ng-template></app-when-near
    >
  `,
  styles: `
    :host {
      display: block;
    }
    .voice {
      display: flex;
      align-items: center;
      gap: var(--gap);
    }
    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class FindingBox {
  readonly finding = input.required<Finding>();
  readonly form = input.required<FindingForm>();
  /**
   * The transform lets the bare attribute `readonly` count as true.
   */
  readonly readonly = input(false, { transform: booleanAttribute });
  /**
   * Templates can't read constants of the module, only members of the class.
   */
  protected readonly height = HEIGHT;
  private readonly nav = inject(NavService);

  constructor() {
    // Passes the input itself, not its value: a required input can't be read yet in the
    // constructor. The effect reads it after rendering.
    scrollOnRequest(this.finding);
  }

  protected async selectArea(): Promise<void> {
    const { area } = this.finding();
    const held = area();
    const chosen = await this.nav.modal('AreaSelectPage', { area: held ? [held] : [], single: true });
    // Closing the page without a choice keeps the area. A list isn't accepted either, since a
    // finding has a single area.
    if (!chosen || Array.isArray(chosen)) return;
    // An entry without an id removes the area. Otherwise only the id and the name are kept, not
    // the other fields of the chosen entry.
    area.set(chosen.id ? { id: chosen.id, name: chosen.name } : undefined);
  }
}
