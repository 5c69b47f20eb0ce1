/*
 * Shows a school's picture beside its name, with a default picture when the school has none or its
 * own fails to load. Until `school` is set, the default picture and an empty name are shown.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';

/**
 * Inserted into the template between single quotes, so the path must not contain one.
 */
const NO_PICTURE = 'assets/imgs/school.svg';

/** A school's picture and name; what stands inside comes under the name. */
@Component({
  selector: 'app-school-name',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <img alt="" [src]="picture()" (error)="picture.set('${NO_PICTURE}')" />
    <span class="grow">
      <span class="name cut">{{ school()?.name }}</span>
      <span class="soft small cut"><ng-content /></span>
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--gap);
      min-width: 0;
      text-align: start;
    }
    img {
      flex: none;
      width: 44px;
      height: 44px;
      border-radius: 10px;
    }
    .cut {
      display: block;
    }
    .name {
      font-weight: 600;
    }
  `,
})
export class SchoolName {
  readonly school = input<{ name?: string; icon?: string }>();
  /**
   * Writable, so that the error handler can swap in the default; a new `school` object resets it.
   * If the default fails too, setting the same value changes nothing, so the error can't loop.
   */
  protected readonly picture = linkedSignal(() => this.school()?.icon || NO_PICTURE);
}
