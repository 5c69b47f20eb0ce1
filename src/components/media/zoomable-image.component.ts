import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { play } from 'ionicons/icons';
import { VIDEO, getMediaType } from '../../core/device/media-kinds';
import { attachmentImage } from './attachment-image';

addIcons({ play });

export interface GalleryPhoto {
  url: string;
  title?: string;
}

/** `x` and `y` are the pixels from the centre of the screen to the centre of the picture. */
interface View {
  scale: number;
  x: number;
  y: number;
}

const DOUBLE_TAP_MS = 250;

/** A slide of the gallery. The picture fits the screen; pinching or a double tap enlarges it. */
@Component({
  selector: 'app-zoomable-image',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (loading()) {
      <div class="spinner"></div>
    }
    <img
      #picture
      [src]="image.source() ?? ''"
      alt=""
      draggable="false"
      loading="lazy"
      [class.loading]="loading()"
      [class.settling]="settling()"
      [style.transform]="transform()"
      (load)="loading.set(false)"
      (error)="image.failed()"
    />
    @if (isVideo()) {
      <ion-icon name="play" aria-hidden="true" />
    }
    @if (photo().title; as title) {
      <p>{{ title }}</p>
    }
  `,
  styleUrl: './zoomable-image.component.css',
  host: {
    '[class.enlarged]': 'view().scale > 1',
    '(touchstart)': 'begin($event)',
    '(touchmove)': 'move($event)',
    '(touchend)': 'end($event)',
    '(touchcancel)': 'end($event)',
    '(click)': 'click($event)',
  },
})
export class ZoomableImageComponent {
  readonly photo = input.required<GalleryPhoto>();
  /** Emits whether the picture is enlarged. While it is, the gallery doesn't scroll to other slides. */
  readonly zoomed = output<boolean>();
  readonly tapped = output<void>();

  protected readonly isVideo = computed(() => getMediaType(this.photo().url) === VIDEO);
  protected readonly image = attachmentImage(() => this.photo().url, this.isVideo);
  protected readonly loading = signal(true);
  protected readonly settling = signal(false);
  protected readonly view = signal<View>({ scale: 1, x: 0, y: 0 });
  private readonly picture = viewChild.required<ElementRef<HTMLImageElement>>('picture');
  private gestureStart?: View & { fingers: Fingers };
  private firstTap?: ReturnType<typeof setTimeout>;

  protected transform(): string {
    const { x, y, scale } = this.view();
    return `translate(${x}px, ${y}px) scale(${scale})`;
  }

  protected begin(event: TouchEvent): void {
    // Keeps two fingers from scrolling to the next slide.
    if (event.touches.length > 1 && event.cancelable) event.preventDefault();
    this.settling.set(false);
    this.gestureStart = { ...this.view(), fingers: this.fingers(event) };
  }

  protected move(event: TouchEvent): void {
    const { gestureStart } = this;
    if (!gestureStart || (event.touches.length === 1 && gestureStart.scale <= 1)) return;
    event.preventDefault();
    const { max } = this.fit();
    const fingers = this.fingers(event);
    let scale = (gestureStart.scale * fingers.distance) / gestureStart.fingers.distance;
    // Beyond the limits, the picture follows the fingers only a little.
    if (scale > max) scale = max + (1 - max / scale) * 0.35;
    else if (scale < 1) scale = 1 - (1 - scale) * 0.2;
    this.view.set(this.scaled(gestureStart, gestureStart.fingers, scale, fingers));
  }

  protected end(event: TouchEvent): void {
    if (!this.gestureStart) return;
    this.gestureStart = { ...this.view(), fingers: this.fingers(event) };
    if (!event.touches.length) this.settle(this.view());
  }

  /** A double tap enlarges or resets the picture. A single tap emits `tapped`. */
  protected click(event: MouseEvent): void {
    if (this.firstTap === undefined) {
      this.firstTap = setTimeout(() => {
        this.firstTap = undefined;
        this.tapped.emit();
      }, DOUBLE_TAP_MS);
      return;
    }
    clearTimeout(this.firstTap);
    this.firstTap = undefined;
    const view = this.view();
    const at = this.centreOf([event]);
    this.settle(this.scaled(view, at, view.scale > 1 ? 1 : 2.5, at));
  }

  /** Shows the allowed view that is nearest to `view`. */
  private settle(view: View): void {
    const { max, width, height, screen } = this.fit();
    const scale = Math.min(Math.max(view.scale, 1), max);
    const { x, y } = this.scaled(view, { x: 0, y: 0 }, scale, { x: 0, y: 0 });
    const limited = (value: number, size: number, screenSize: number) => {
      const limit = Math.max((size * scale - screenSize) / 2, 0);
      return Math.min(Math.max(value, -limit), limit);
    };
    this.settling.set(true);
    this.view.set({ scale, x: limited(x, width, screen.width), y: limited(y, height, screen.height) });
    this.zoomed.emit(scale > 1);
  }

  /** Returns `view` at another scale. The part of the picture at `from` moves to `to`. */
  private scaled(view: View, from: Point, scale: number, to: Point): View {
    const grown = scale / view.scale;
    return { scale, x: to.x - (from.x - view.x) * grown, y: to.y - (from.y - view.y) * grown };
  }

  private fit() {
    const picture = this.picture().nativeElement;
    const screen = { width: picture.clientWidth, height: picture.clientHeight };
    const { naturalWidth, naturalHeight } = picture;
    if (!naturalWidth) return { screen, ...screen, max: 1 };
    const ratio = Math.min(screen.width / naturalWidth, screen.height / naturalHeight);
    return {
      screen,
      width: naturalWidth * ratio,
      height: naturalHeight * ratio,
      // At the scale `1 / ratio`, the picture has its original size. `max` is 0.35 lower, because pinching can exceed
      // `max` by 0.35.
      max: Math.max(1 / ratio - 0.35, 1),
    };
  }

  private fingers(event: TouchEvent): Fingers {
    const [a, b] = event.touches;
    const distance = a && b ? Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) : 1;
    return { ...this.centreOf([...event.touches].slice(0, 2)), distance };
  }

  /** Returns the mean of the points, relative to the centre of the screen. */
  private centreOf(points: { clientX: number; clientY: number }[]): Point {
    const { clientWidth, clientHeight } = this.picture().nativeElement;
    const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / (values.length || 1);
    return {
      x: mean(points.map((point) => point.clientX)) - clientWidth / 2,
      y: mean(points.map((point) => point.clientY)) - clientHeight / 2,
    };
  }
}

interface Point {
  x: number;
  y: number;
}

interface Fingers extends Point {
  distance: number;
}
