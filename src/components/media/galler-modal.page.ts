import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowBack } from 'ionicons/icons';
import { VIDEO, getMediaType } from '../../core/device/media-kinds';
import { Page } from '../../core/navigation/page';
import { PreviewService } from './preview.service';
import { ZoomableImageComponent, type GalleryPhoto } from './zoomable-image.component';

addIcons({ arrowBack });

/** A movement of one finger. It drags the gallery only if it begins vertically. */
interface Drag {
  startX: number;
  startY: number;
  dx: number;
  dy: number;
  /** Downward speed in pixels per millisecond. */
  speed: number;
  time: number;
}

/** The full-screen gallery that `PreviewService` opens. A tap on a picture or a downward drag closes the gallery. */
@Component({
  selector: 'app-galler-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, ZoomableImageComponent],
  templateUrl: './galler-modal.page.html',
  styleUrl: './galler-modal.page.css',
})
export class GallerModalPage {
  readonly photos = input<readonly GalleryPhoto[]>([]);
  readonly initialSlide = input(0);
  readonly closeIcon = input('arrow-back');
  readonly page = inject<Page<void>>(Page);

  protected readonly zoomed = signal(false);
  private readonly drag = signal<Drag | undefined>(undefined);
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  private readonly preview = inject(PreviewService);
  private current = 0;

  protected readonly dragStyles = computed(() => {
    const drag = this.drag();
    if (!drag) return { transform: 'none', opacity: 1, backdrop: 1 };
    const ratio = this.ratio(drag);
    const down = drag.dy >= 0;
    return {
      transform: `translateY(${drag.dy}px) scale(${down ? 1 - 0.2 * ratio : 1})`,
      opacity: 1 - (down ? 0.2 : 0.5) * ratio,
      backdrop: down ? 1 - 0.8 * ratio : 1,
    };
  });
  protected readonly dragging = computed(() => this.drag() !== undefined);

  constructor() {
    // Scrolls to the current slide when the modal opens or the phone is rotated.
    const observer = new ResizeObserver(() => {
      const track = this.track().nativeElement;
      track.scrollLeft = this.current * track.clientWidth;
    });
    inject(DestroyRef).onDestroy(() => observer.disconnect());
    afterNextRender(() => {
      this.current = this.initialSlide();
      observer.observe(this.track().nativeElement);
      const first = this.photos()[this.current];
      if (first && getMediaType(first.url) === VIDEO) this.preview.playVideo(first.url);
    });
  }

  protected clickItem({ url }: GalleryPhoto): void {
    if (getMediaType(url) === VIDEO) this.preview.playVideo(url);
    else void this.page.close();
  }

  protected scrolled(): void {
    const { scrollLeft, clientWidth } = this.track().nativeElement;
    if (clientWidth) this.current = Math.round(scrollLeft / clientWidth);
  }

  private start?: Drag;

  protected begin(event: TouchEvent): void {
    const [finger, second] = event.touches;
    this.drag.set(undefined);
    this.start =
      finger && !second && !this.zoomed()
        ? { startX: finger.clientX, startY: finger.clientY, dx: 0, dy: 0, speed: 0, time: event.timeStamp }
        : undefined;
  }

  protected move(event: TouchEvent): void {
    const [finger] = event.touches;
    const from = this.drag() ?? this.start;
    if (!from || !finger) return;
    const dx = finger.clientX - from.startX;
    const dy = finger.clientY - from.startY;
    if (!this.drag()) {
      if (Math.hypot(dx, dy) < 8) return;
      // A horizontal movement scrolls the slides.
      if (Math.abs(dx) > Math.abs(dy)) {
        this.start = undefined;
        return;
      }
    }
    if (event.cancelable) event.preventDefault();
    const speed = (dy - from.dy) / Math.max(event.timeStamp - from.time, 1);
    this.drag.set({ ...from, dx, dy, speed, time: event.timeStamp });
  }

  protected end(event: TouchEvent): void {
    const drag = this.drag();
    this.start = undefined;
    if (!drag) return;
    // A finger that has rested for 100 ms has no speed.
    const speed = event.timeStamp - drag.time < 100 ? drag.speed : 0;
    // A short drag also closes the gallery if it is fast.
    if (drag.dy > 0 && this.ratio(drag) + speed * 30 >= 0.65) void this.page.close();
    else this.drag.set(undefined);
  }

  /** Returns the dragged distance: 1 for half the screen height or more. */
  private ratio({ dx, dy }: Drag): number {
    return Math.min(Math.hypot(dx, dy) / (this.track().nativeElement.clientHeight / 2), 1);
  }
}
