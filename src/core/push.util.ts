import { Injectable, inject } from '@angular/core';
import { PUSH } from './device/push';
import { ProfileService } from './profile.service';

/** Connects the app to the push service. */
@Injectable({ providedIn: 'root' })
export class PushUtil {
  private readonly profile = inject(ProfileService);
  private readonly client = inject(PUSH);

  /** The phone's registration id, asked for anew each time; false when the service gives none. */
  async registerPush(): Promise<string | false> {
    const registrationId = await (await this.client()).registrationId();
    if (!registrationId) return false;
    this.profile.setPushToken(registrationId);
    return registrationId;
  }
}
