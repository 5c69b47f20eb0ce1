import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

@Component({
  selector: 'app-media-picker',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `@for (url of media(); track $index) {
      <img [src]="url" alt="" width="80" height="80" />
    }
    <button class="second" (click)="media.set([...media(), 'x.jpg'])">添加</button>`,
})
export class MediaPicker {
  readonly media = model<readonly string[]>([]);
  readonly max = input(6);
}

@Component({
  selector: 'app-audio-record',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<button class="second" (click)="audioUrl.set('x.mp3')">按住说话</button>`,
})
export class AudioRecord {
  readonly audioUrl = model<string | null>(null);
}

@Component({
  selector: 'app-media-display',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<img [src]="first()" alt="" width="72" height="72" />`,
})
export class MediaDisplayComponent {
  readonly urls = input<string | readonly string[] | null>();
  readonly single = input<unknown>(false);
  protected first = () => `${this.urls() ?? ''}`.split(',')[0];
}
