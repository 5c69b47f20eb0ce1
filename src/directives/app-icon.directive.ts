import { Directive, input, linkedSignal } from '@angular/core';

const NO_PICTURE = 'assets/imgs/nullpic.svg';

/** Shows a placeholder for a missing picture. Usage: `<img [appIcon]="app.icon" alt="" />`. */
@Directive({
  selector: 'img[appIcon]',
  host: { '[src]': 'picture()', '(error)': 'showPlaceholder()' },
})
export class AppIcon {
  readonly appIcon = input<string | null>();
  protected readonly picture = linkedSignal(() => this.appIcon() || NO_PICTURE);

  protected showPlaceholder(): void {
    this.picture.set(NO_PICTURE);
  }
}
