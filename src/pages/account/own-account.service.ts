import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../../core/api.service';
import { encryptDES } from '../../core/cipher';
import type { UserProfile } from '../../core/profile.service';
import { SettingService } from '../../core/setting.service';

/** What users change about their own account. Whatever holds a code or a password travels enciphered. */
@Injectable({ providedIn: 'root' })
export class OwnAccountService {
  private readonly api = inject(ApiService);
  private readonly authz = inject(SettingService).Authz;

  checkCode(phone: string, code: string): Promise<Reply<unknown>> {
    return this.api.open('/v2/auth/code/check', this.sealed({ username: phone, clientId: 'platform-app', code }));
  }

  /** Sets the first password, which makes the account active. */
  activate(password: string): Promise<Reply<unknown>> {
    return this.api.platform('/v2/profile/activate', this.sealed({ password }));
  }

  /** Sets a new password in place of a forgotten one. */
  resetPassword(phone: string, code: string, password: string): Promise<Reply<unknown>> {
    const record = { clientId: this.authz.client_id, username: phone, code, password };
    return this.api.open('/v2/profile/password/reset', this.sealed(record));
  }

  changePassword(oldPassword: string, newPassword: string): Promise<Reply<unknown>> {
    return this.api.platform('/v2/profile/resetPwd', this.sealed({ oldPassword, newPassword }));
  }

  update(fields: Pick<UserProfile, 'avatar' | 'nickName' | 'realName' | 'address'>): Promise<Reply<unknown>> {
    return this.api.platform('/v1/profile/update', fields);
  }

  private sealed(record: object): { body: string } {
    return { body: encryptDES(record, this.authz.pass_key) };
  }
}
