/*
 * Sends the requests for registration, passwords, the phone number and the profile, and answers
 * with a `Reply` whose `ok` callers check first. Password and code records go through `encrypted`,
 * while `changeMobile`, `bindWechat` and `update` send plain fields. Registration depends on
 * order: `startRegistration` stores the token before `register` may run. Changed user data reaches
 * `ProfileService` only after a successful reply.
 */
import { Injectable, inject } from '@angular/core';
import { AccountService, type SignInTokens } from '../../core/account/account.service';
import { ProfileService, type UserProfile } from '../../core/profile.service';
import { ApiService, refusedBecause, type Reply } from '../../core/requests/api.service';
import { encryptDES } from '../../core/requests/cipher';
import { SettingService } from '../../core/setting.service';

/**
 * With 'any', each lazy-loaded injector gets its own instance, so keep shared state in the
 * injected services, not in fields here.
 */
@Injectable({ providedIn: 'any' })
export class OwnAccountService {
  private readonly api = inject(ApiService);
  private readonly account = inject(AccountService);
  private readonly profile = inject(ProfileService);
  private readonly authz = inject(SettingService).Authz;

  checkCode(phone: string, code: string): Promise<Reply<unknown>> {
    return this.api.open('/v2/auth/code/check', this.encrypted({ username: phone, clientId: 'platform-app', code }));
  }

  /** Sets the first password, which activates the account. */
  activate(password: string): Promise<Reply<unknown>> {
    return this.api.platform('/v2/profile/activate', this.encrypted({ password }));
  }

  /**
   * Identifies the user by phone and code, so it works without the old password that
   * `changePassword` asks for.
   */
  resetPassword(phone: string, code: string, password: string): Promise<Reply<unknown>> {
    const record = { clientId: this.authz.client_id, username: phone, code, password };
    return this.api.open('/v2/profile/password/reset', this.encrypted(record));
  }

  changePassword(oldPassword: string, newPassword: string): Promise<Reply<unknown>> {
    return this.api.platform('/v2/profile/resetPwd', this.encrypted({ oldPassword, newPassword }));
  }

  /** Sends an SMS code, unless the phone number belongs to an account with a password. */
  async verifyNew(phone: string): Promise<Reply<unknown>> {
    const record = this.encrypted({ username: phone, channel: 'MOBILE' });
    const free = await this.api.platform<boolean>('/profile-app/public/open/v1/auth/code/check', record, false);
    // Returned as it is, so that a failed check isn't reported as a number already registered.
    if (!free.ok) return free;
    return free.data ? this.account.verify(phone) : refusedBecause('该号码已经注册');
  }

  /** Exchanges the code for the token that `register` needs. */
  async startRegistration(phone: string, code: string): Promise<Reply<unknown>> {
    const { client_id: clientId, secret } = this.authz;
    const grant = { grantType: 'CODE', clientId, secret, scope: '', code, username: phone, channel: 'MOBILE' };
    const reply = await this.api.open<SignInTokens | null>('/v2/auth/token', this.encrypted(grant));
    // Other failures than a refusal keep their own message. A refusal, or a successful reply
    // without a token, becomes the wrong-code message below.
    if (!reply.ok && !reply.refused) return reply;
    if (!reply.ok || !reply.data?.token) return refusedBecause('验证码错误');
    // Reached only with a token in hand, so a wrong code leaves the present profile alone. Clear
    // first, then store the new token.
    this.profile.clear();
    this.profile.setToken(reply.data.token);
    return reply;
  }

  /**
   * Sends no phone to the server; `phone` serves only to load the profile afterwards. That second
   * reply tells whether the account is active.
   */
  async register(phone: string, password: string): Promise<Reply<{ active: boolean }>> {
    const reply = await this.api.platform('/v2/profile/register', this.encrypted({ password }));
    return reply.ok ? this.account.loadProfile(phone) : reply;
  }

  async changeMobile(phone: string, code: string): Promise<Reply<UserProfile>> {
    const checked = await this.checkCode(phone, code);
    // Copies the refused reply with a new message, so its status and other fields survive. Without
    // a passed check, no change is requested.
    if (!checked.ok) return checked.refused ? { ...checked, message: '验证码错误' } : checked;
    const names = { oldName: this.profile.user()?.name, newName: phone };
    const reply = await this.api.platform<UserProfile>('/profile-app/v1/profile/changeMobile', names);
    if (reply.ok) this.profile.setProfile(reply.data);
    return reply;
  }

  async bindWechat(openId: string, userName: string, password: string): Promise<Reply<{ active: boolean }>> {
    const reply = await this.api.open<SignInTokens>('/v1/wechat/bind', { openId, password, userName });
    return reply.ok ? this.account.completeSignIn(reply.data, userName) : reply;
  }

  /**
   * Accepts a single field, as `PersonalInfoPage` does with `avatar`. A failed request leaves the
   * stored profile unchanged.
   */
  async update(fields: Pick<UserProfile, 'avatar' | 'nickName' | 'realName' | 'address'>): Promise<Reply<unknown>> {
    const reply = await this.api.platform('/v1/profile/update', fields);
    if (reply.ok) this.profile.setProfile(fields);
    return reply;
  }

  private encrypted(record: object): { body: string } {
    return { body: encryptDES(record, this.authz.pass_key) };
  }
}
