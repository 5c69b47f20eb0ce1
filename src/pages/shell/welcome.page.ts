/*
 * Keeps the index of the slide in view in the signal `current`, which `scrolled` derives from the
 * scroll position of the slide container.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';

/** Slides that are shown on the first start. */
@Component({
  selector: 'app-welcome-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './welcome.page.html',
  styleUrl: './welcome.page.css',
})
export class WelcomePage {
  protected readonly nav = inject(NavService);
  protected readonly slides = [
    { title: '发现隐患，随手上报', text: '拍照、录音、选区域，一分钟报到负责人手里' },
    { title: '派单处置，步步留痕', text: '谁在处理、到了哪一步，随时看得见' },
    { title: '校警联动，守护平安', text: '巡查、演练、访客、报警，都在一部手机上' },
  ];
  protected readonly current = signal(0);

  constructor() {
    preloadPages(() => ['LoginVcodePage']);
  }

  protected scrolled(event: Event): void {
    const { scrollLeft, clientWidth } = event.target as HTMLElement;
    // Counts on each slide being as wide as the container. At a width of 390, an offset of 190
    // gives 0.49 and stays on slide 0, while 200 gives 0.51 and selects slide 1.
    this.current.set(Math.round(scrollLeft / clientWidth));
  }
}
