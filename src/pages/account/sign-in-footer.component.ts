import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ProfileService } from '../../core/profile.service';
import { SettingService } from '../../core/setting.service';

/** What stands at the foot of both sign-in pages. */
@Component({
  selector: 'app-sign-in-footer',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (testVersion) {
      <p class="soft small">测试版 v{{ testVersion }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 16px;
      text-align: center;
    }
    @media (max-height: 480px) {
      :host {
        display: none;
      }
    }
  `,
})
export class SignInFooter {
  protected readonly testVersion = inject(SettingService).isProdution
    ? ''
    : (inject(ProfileService).version() ?? '1.0.0');
}
