import { Injectable, inject } from '@angular/core';
import { ApiService, LOST, listOf, type Reply } from '../requests/api.service';
import { encryptDES } from '../requests/cipher';
import { HttpService, NO_CONNECTION } from '../requests/http.service';
import { Page } from '../navigation/page';
import { ProfileService, type PermissionMap, type Relation, type UserProfile } from '../profile.service';
import { SettingService } from '../setting.service';
import { UtilService } from '../dialogs/util.service';
import { PushUtil } from '../features/push.util';

/** What a sign-in answers. Only the one by code or password brings the business token along. */
export interface SignInTokens {
  token: string;
  jwtToken?: string;
}

const NOT_ENTERED: Reply<never> = { ok: false, refused: false, status: 0, message: LOST };
/** Nobody is told of a sign-in that the user has turned away from. */
const LEFT: Reply<never> = { ...NOT_ENTERED, message: '' };

/** The signed-in account as the platform knows it: its profile, its relations and its rights. */
@Injectable({ providedIn: 'any' })
export class AccountService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly push = inject(PushUtil);
  private readonly page = inject(Page, { optional: true });
  /** A code counts once: when the connection breaks after that, its tokens serve the next try. */
  private spent?: { body: string; reply: Reply<SignInTokens> };

  /** Asks for an SMS code. */
  verify(phone: string): Promise<Reply<unknown>> {
    const { client_id: clientId, secret, pass_key } = this.setting.Authz;
    const body = encryptDES({ username: phone, clientId, secret, channel: 'MOBILE' }, pass_key);
    return this.api.open('/v2/auth/code/apply', { body });
  }

  /** Signs in with an SMS code or a password. */
  async signIn(grantType: 'CODE' | 'PASSWORD', code: string, phone: string): Promise<Reply<{ active: boolean }>> {
    const { client_id: clientId, secret, auth_key } = this.setting.Authz;
    const grant = { grantType, clientId, secret, scope: '', code, username: phone, channel: 'MOBILE' };
    const body = encryptDES(grant, auth_key);
    const reply =
      this.spent?.body === body
        ? this.spent.reply
        : await this.api.signIn<SignInTokens>('/profile-api/v2/platform-app/auth/token', { body });
    if (!reply.ok) return reply.refused ? reply : { ...reply, message: NO_CONNECTION };
    const entered = await this.enter(reply.data, phone);
    this.spent = entered.ok || grantType === 'PASSWORD' ? undefined : { body, reply };
    return entered;
  }

  /** Goes on with the tokens of a sign-in. Nothing of the user before is left; a failure leaves nobody signed in. */
  async enter(tokens: SignInTokens | null | undefined, phone: string): Promise<Reply<{ active: boolean }>> {
    if (this.isLeft()) return LEFT;
    this.profile.clear();
    if (!tokens?.token) return NOT_ENTERED;
    this.profile.setToken(tokens.token);
    this.profile.setBusToken(tokens.jwtToken ?? null);
    const entered = await this.loadProfile(phone);
    if (!entered.ok && tokens.token === this.profile.token()) this.profile.clear();
    return entered;
  }

  /** Reads user and relations and makes the first relation current, unless the user has left the page meanwhile. */
  async loadProfile(phone: string): Promise<Reply<{ active: boolean }>> {
    const token = this.profile.token();
    const entered = await this.readProfile(phone);
    if (!this.isLeft()) return entered;
    if (token === this.profile.token()) this.profile.clear();
    return LEFT;
  }

  private async readProfile(phone: string): Promise<Reply<{ active: boolean }>> {
    const read = await this.api.platform<{ profile: UserProfile; activationState: boolean }>('/v1/profile/read');
    if (this.isLeft()) return LEFT;
    if (!read.ok || !read.data?.profile) return NOT_ENTERED;
    const { id, name, avatar, birthday, gender, nickName, realName, address } = read.data.profile;
    this.profile.setProfile({ id, name, avatar, birthday, gender, nickName, realName, address, phone });
    this.profile.setActive(read.data.activationState);
    this.profile.setLocalPhone(phone);
    void this.setPush();

    const relations = await this.loadRelations();
    if (!relations.ok) return NOT_ENTERED;
    if (relations.data[0]) this.profile.setCurrentRet(relations.data[0]);
    return { ok: true, data: { active: read.data.activationState } };
  }

  async loadRelations(): Promise<Reply<Relation[]>> {
    const token = this.profile.token();
    const reply = await listOf<Relation>(this.api.platform('/v1/relation/find'));
    if (!reply.ok) return reply;
    if (token !== this.profile.token()) return LEFT;
    const relations = reply.data.map(toRelation);
    this.profile.setRelationArr(relations);
    this.profile.setBind(relations.length > 0);
    return { ok: true, data: relations };
  }

  /** Loads relations and rights again: false when either fails, or when no relation is left. */
  async refreshDomain(): Promise<boolean> {
    const relations = await this.loadRelations();
    return relations.ok && relations.data.length > 0 && (await this.registerPermission());
  }

  /** Whether a school is one of the user's. A station user may act in one that is not among the relations. */
  async belongsTo(domain: string): Promise<boolean> {
    const { currentRet, relationArr } = this.profile;
    const known = () => [currentRet(), ...relationArr()].some((relation) => relation?.domain === domain);
    return known() || ((await this.refreshDomain()) && known());
  }

  /** Loads the permission map of all relations. Only a refusal signs the user out, never a lost connection. */
  async registerPermission(): Promise<boolean> {
    const token = this.profile.token();
    if (!token) return false;
    const reply = await this.api.platform<PermissionMap>('/v1/relation/findDomainUserPerms');
    if (reply.ok) {
      this.profile.setPermissions(reply.data);
      // They also tell of a role that was bound while nothing could be heard.
      const known = this.profile.relationArr().map(({ domainUserId }) => domainUserId);
      if (Object.keys(reply.data ?? {}).some((member) => !known.includes(member))) void this.loadRelations();
    } else if (token === this.profile.token()) {
      this.util.presentToast(reply.refused ? '权限验证失败，请重新登录' : NO_CONNECTION);
      if (reply.refused) this.http.setLogout();
    }
    return reply.ok;
  }

  /**
   * Asks the platform whether the current relation holds the code (or one of several, joined by ","). Without a
   * connection the rights that it named last count: a report can at least be written.
   */
  async validatePermission(permission: string): Promise<boolean> {
    const userId = this.profile.currentRet()?.domainUserId;
    const reply = await this.api.platform<boolean>('/v1/domain/user/validatePermission', { permission, userId });
    if (reply.ok || reply.refused) return reply.ok && reply.data === true;
    return permission.split(',').some((code) => this.profile.checkPermission(code));
  }

  /** Another page is in front by now: the user goes on there. */
  private isLeft(): boolean {
    return !!this.page && !this.page.shown();
  }

  /** Registers this phone for pushes: five tries, as long as somebody is signed in. */
  async setPush(times = 1): Promise<void> {
    const token = this.profile.token();
    const registrationId = token && (await this.push.registerPush());
    if (!token || token !== this.profile.token()) return;
    if (registrationId) {
      const deviceType = this.util.isAndroid() ? 'ANDROID' : this.util.isIos() ? 'IOS' : 'OTHER';
      this.http.post('/v1/user/device/create', { deviceType, registrationId }, { success: () => undefined });
    } else if (times < 5) {
      setTimeout(() => void this.setPush(times + 1), 3000);
    }
  }
}

/** Keeps only what the app reads of a relation row. */
function toRelation({ id, domainUserId, domain, name = '', userType = '', domainInfo: school }: Relation): Relation {
  const domainInfo = school
    ? { id: school.id, name: school.name ?? '', type: school.type, icon: school.icon }
    : { id: domain, name: '' };
  return { id, domainUserId, domain, name, userType, domainInfo };
}
