import { Injectable, inject, signal } from '@angular/core';
import { WECHAT } from '../device/wechat';
import { UtilService } from '../dialogs/util.service';
import { ApiService } from '../requests/api.service';
import { SettingService } from '../setting.service';
import { getUUID, pathSegment } from '../texts/texts';

export interface WechatUser {
  unionid: string;
}

const NOT_INSTALLED = '您还没有安装微信';

/** Shares pages to WeChat, and signs users in with it. */
@Injectable({ providedIn: 'root' })
export class WechatService {
  private readonly api = inject(ApiService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly wechat = inject(WECHAT);

  /** Whether the app can use WeChat. False until `checkWechat` has run. */
  readonly hasWechat = signal(false);

  async checkWechat(): Promise<void> {
    this.hasWechat.set(await (await this.wechat()).installed());
  }

  /** Shares a page to a chat or to the user's timeline. Returns whether the page was shared. */
  async shareWechat(page: { title: string; abstracts: string; url: string; type?: string }): Promise<boolean> {
    if (!this.hasWechat()) {
      this.util.presentToast(NOT_INSTALLED);
      return false;
    }
    const { title, abstracts: description, url, type } = page;
    const shared = { title, description, url, thumb: this.setting.wechat.thumb };
    return (await this.wechat()).share(shared, type === 'timeline' ? 'timeline' : 'session').then(
      () => true,
      () => false,
    );
  }

  /**
   * Returns the platform's token, or the WeChat user if no account is bound yet. After a failure, shows the reason and
   * returns false.
   */
  async AuthWechat(): Promise<{ token: string } | WechatUser | false> {
    let uncover: (() => void) | undefined;
    try {
      const code = await this.authorize();
      uncover = this.util.presentLoading('登录中');
      return await this.signIn(await this.readUser(code));
    } catch (error) {
      this.util.presentToast((error as Error).message);
      return false;
    } finally {
      uncover?.();
    }
  }

  private async authorize(): Promise<string> {
    if (!this.hasWechat()) throw new Error(NOT_INSTALLED);
    const state = getUUID();
    const answer = await step('打开微信失败', (await this.wechat()).authorize('snsapi_userinfo', state));
    // A reply to another request could sign the user in to somebody else's account.
    if (answer.state !== state) throw new Error('打开微信失败');
    return answer.code;
  }

  private async readUser(code: string): Promise<WechatUser> {
    const { appId: appid, appSecret: secret } = this.setting.wechat;
    const grant = { appid, secret, code, grant_type: 'authorization_code' };
    const { access_token, openid } = await step('登录失败2', this.read<Grant>('/sns/oauth2/access_token', grant));
    return step('登录失败3', this.read<WechatUser>('/sns/userinfo', { access_token, openid, lang: 'zh_CN' }));
  }

  private async signIn(user: WechatUser): Promise<{ token: string } | WechatUser> {
    const id = pathSegment(user.unionid);
    const bound = await this.api.open<boolean>(`/v1/wechat/${id}/isBound`);
    if (!bound.ok) throw new Error(`登录失败4,${bound.message}`);
    if (!bound.data) return user;
    const granted = await this.api.open<{ token: string }>(`/v1/auth/token/${id}`);
    if (!granted.ok) throw new Error(`登录失败5,${granted.message}`);
    return granted.data;
  }

  private async read<T>(path: string, query: Record<string, string>): Promise<T> {
    const address = `${this.setting.wechat.url}${path}?${new URLSearchParams(query)}`;
    const answer = (await (await this.wechat()).read(address)) as T & { errcode?: number; errmsg?: string };
    if (answer.errcode) throw new Error(answer.errmsg);
    return answer;
  }
}

interface Grant {
  access_token: string;
  openid: string;
}

/** Adds the step's name to its error message, because support asks for it. */
function step<T>(name: string, work: Promise<T>): Promise<T> {
  return work.catch((error: Error) => {
    throw new Error(`${name},${error.message}`);
  });
}
