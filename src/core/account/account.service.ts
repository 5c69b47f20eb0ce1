import { Injectable, inject } from '@angular/core';
import { ApiService, CONNECTION_LOST, listOf, type Reply } from '../requests/api.service';
import { encryptDES } from '../requests/cipher';
import { HttpService, NO_CONNECTION } from '../requests/http.service';
import { Page } from '../navigation/page';
import { ProfileService, toRelation, type PermissionMap, type Relation, type UserProfile } from '../profile.service';
import { SettingService } from '../setting.service';
import { UtilService } from '../dialogs/util.service';
import { PushUtil } from '../features/push.util';
import { sameId } from '../texts/texts';

/** `token` is for the platform and the module services, `jwtToken` for the business platform. */
export interface SignInTokens {
  token: string;
  jwtToken?: string;
}

const SIGN_IN_FAILED: Reply<never> = { ok: false, refused: false, status: 0, message: CONNECTION_LOST };
/** The reply if the user has left the page or signed out. The empty message prevents a toast. */
const ABORTED: Reply<never> = { ...SIGN_IN_FAILED, message: '' };

/** Signs users in, and loads their profile, relations and permissions. */
@Injectable({ providedIn: 'any' })
export class AccountService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly push = inject(PushUtil);
  private readonly page = inject(Page, { optional: true });
  /**
   * The last sign-in by SMS code, if the profile then failed to load. A code is valid only once, so the next attempt
   * reuses the reply.
   */
  private usedCode?: { body: string; reply: Reply<SignInTokens> };

  /** Requests an SMS code. */
  verify(phone: string): Promise<Reply<unknown>> {
    const { client_id: clientId, secret, pass_key } = this.setting.Authz;
    const body = encryptDES({ username: phone, clientId, secret, channel: 'MOBILE' }, pass_key);
    return this.api.open('/v2/auth/code/apply', { body });
  }

  /** `code` is an SMS code or a password. */
  async signIn(grantType: 'CODE' | 'PASSWORD', code: string, phone: string): Promise<Reply<{ active: boolean }>> {
    const { client_id: clientId, secret, auth_key } = this.setting.Authz;
    const grant = { grantType, clientId, secret, scope: '', code, username: phone, channel: 'MOBILE' };
    const body = encryptDES(grant, auth_key);
    const reply =
      this.usedCode?.body === body
        ? this.usedCode.reply
        : await this.api.signIn<SignInTokens>('/profile-api/v2/platform-app/auth/token', { body });
    if (!reply.ok) return reply.refused ? reply : { ...reply, message: NO_CONNECTION };
    const result = await this.completeSignIn(reply.data, phone);
    this.usedCode = result.ok || grantType === 'PASSWORD' ? undefined : { body, reply };
    return result;
  }

  /** Signs in with new tokens. Signs out again if the profile fails to load. */
  async completeSignIn(tokens: SignInTokens | null | undefined, phone: string): Promise<Reply<{ active: boolean }>> {
    if (this.isPageLeft()) return ABORTED;
    this.profile.clear();
    if (!tokens?.token) return SIGN_IN_FAILED;
    this.profile.setToken(tokens.token);
    this.profile.setBusToken(tokens.jwtToken ?? null);
    const result = await this.loadProfile(phone);
    if (!result.ok && tokens.token === this.profile.token()) this.profile.clear();
    return result;
  }

  /**
   * Loads the profile and the relations, and selects the first relation. Signs out if the user leaves the page
   * meanwhile.
   */
  async loadProfile(phone: string): Promise<Reply<{ active: boolean }>> {
    const token = this.profile.token();
    const result = await this.readProfile(phone);
    if (!this.isPageLeft()) return result;
    if (token === this.profile.token()) this.profile.clear();
    return ABORTED;
  }

  private async readProfile(phone: string): Promise<Reply<{ active: boolean }>> {
    const read = await this.api.platform<{ profile: UserProfile; activationState: boolean }>('/v1/profile/read');
    if (this.isPageLeft()) return ABORTED;
    if (!read.ok || !read.data?.profile) return SIGN_IN_FAILED;
    const { id, name, avatar, birthday, gender, nickName, realName, address } = read.data.profile;
    this.profile.setProfile({ id, name, avatar, birthday, gender, nickName, realName, address, phone });
    this.profile.setActive(read.data.activationState);
    this.profile.setLocalPhone(phone);
    void this.setPush();

    const relations = await this.loadRelations();
    if (!relations.ok) return SIGN_IN_FAILED;
    if (relations.data[0]) this.profile.setCurrentRet(relations.data[0]);
    return { ok: true, data: { active: read.data.activationState } };
  }

  async loadRelations(): Promise<Reply<Relation[]>> {
    const token = this.profile.token();
    const reply = await listOf<Relation>(this.api.platform('/v1/relation/find'));
    if (!reply.ok) return reply;
    if (token !== this.profile.token()) return ABORTED;
    const relations = reply.data.map(toRelation);
    this.profile.setRelationArr(relations);
    this.profile.setBind(relations.length > 0);
    return { ok: true, data: relations };
  }

  /** Loads relations and permissions again. Returns false after a failure, or if the user has no relations. */
  async refreshDomain(): Promise<boolean> {
    const relations = await this.loadRelations();
    return relations.ok && relations.data.length > 0 && (await this.registerPermission());
  }

  /**
   * Whether the user belongs to a school, or has selected it as a station user. Loads the relations again if the school
   * is unknown.
   */
  async belongsTo(domain: string): Promise<boolean> {
    const { currentRet, relationArr } = this.profile;
    const known = () => [currentRet(), ...relationArr()].some((relation) => sameId(relation?.domain, domain));
    return known() || ((await this.refreshDomain()) && known());
  }

  /**
   * Loads the permissions of all relations, and also the relations if the user was added to a school or removed from one.
   * Shows a failure. If the permissions are refused, signs the user out.
   */
  async registerPermission(): Promise<boolean> {
    const token = this.profile.token();
    if (!token) return false;
    const reply = await this.api.platform<PermissionMap>('/v1/relation/findDomainUserPerms');
    if (token !== this.profile.token()) return false;
    if (!reply.ok) {
      this.util.presentToast(reply.refused ? '权限验证失败，请重新登录' : NO_CONNECTION);
      if (reply.refused) this.http.setLogout();
      return false;
    }
    this.profile.setPermissions(reply.data);
    const known = this.profile.relationArr().map(({ domainUserId }) => domainUserId);
    const current = Object.keys(reply.data ?? {});
    if (known.toSorted().join() === current.toSorted().join()) return true;
    const relations = await this.loadRelations();
    if (!relations.ok) this.util.presentToast(relations.message);
    return relations.ok;
  }

  /**
   * Asks the platform whether the user has one of the permissions (joined by ",") in the selected relation. If the
   * reply is lost, the loaded permissions decide, so that users can at least write a report.
   */
  async validatePermission(permission: string): Promise<boolean> {
    const userId = this.profile.currentRet()?.domainUserId;
    const reply = await this.api.platform<boolean>('/v1/domain/user/validatePermission', { permission, userId });
    if (reply.ok || reply.refused) return reply.ok && reply.data === true;
    return permission.split(',').some((code) => this.profile.checkPermission(code));
  }

  private isPageLeft(): boolean {
    return !!this.page && !this.page.shown();
  }

  /** Registers this phone for pushes, in up to five attempts. */
  async setPush(attempt = 1): Promise<void> {
    const token = this.profile.token();
    const registrationId = token && (await this.push.registerPush());
    if (!token || token !== this.profile.token()) return;
    if (registrationId) {
      const deviceType = this.util.isAndroid() ? 'ANDROID' : this.util.isIos() ? 'IOS' : 'OTHER';
      this.http.post('/v1/user/device/create', { deviceType, registrationId }, { success: () => undefined });
    } else if (attempt < 5) {
      setTimeout(() => void this.setPush(attempt + 1), 3000);
    }
  }
}
