import { TestBed } from '@angular/core/testing';
import { WECHAT } from '../device/wechat';
import { UtilService } from '../dialogs/util.service';
import { ApiService } from '../requests/api.service';
import { WechatService } from './wechat.service';

const LIN = { unionid: 'lin' };

/** Signs in as Lin. `platform` maps the end of a request path to the reply. */
async function signIn(platform: Record<string, unknown>, wechat: object = {}) {
  const toasts: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { open: async (path: string) => platform[path.split('/').at(-1) ?? ''] } },
      {
        provide: UtilService,
        useValue: { presentToast: (text: string) => toasts.push(text), presentLoading: () => () => 0 },
      },
      {
        provide: WECHAT,
        useValue: async () => ({
          installed: async () => true,
          authorize: async (_scope: string, state: string) => ({ code: 'c', state }),
          read: async (address: string) => (address.includes('/userinfo') ? LIN : { access_token: 't', openid: 'o' }),
          ...wechat,
        }),
      },
    ],
  });
  const service = TestBed.inject(WechatService);
  await service.checkWechat();
  return { result: await service.AuthWechat(), toasts };
}

describe('signing in with WeChat', () => {
  it('returns a token, or the WeChat user if no account is bound', async () => {
    const granted = { ok: true, data: { token: 'platform' } };
    const known = await signIn({ isBound: { ok: true, data: true }, lin: granted });
    expect(known).toEqual({ result: { token: 'platform' }, toasts: [] });
    TestBed.resetTestingModule();
    expect(await signIn({ isBound: { ok: true, data: false } })).toEqual({ result: LIN, toasts: [] });
  });

  it.each([
    ['a refusal by the platform', { isBound: { ok: false, message: '账号已停用' } }, {}, '登录失败4,账号已停用'],
    ['an error of WeChat', {}, { read: async () => ({ errcode: 40029, errmsg: 'bad code' }) }, '登录失败2,bad code'],
    ['a reply to another request', {}, { authorize: async () => ({ code: 'c', state: '_1' }) }, '打开微信失败'],
  ])('fails after %s and shows the reason', async (_case, platform, wechat, toast) => {
    expect(await signIn(platform, wechat)).toEqual({ result: false, toasts: [toast] });
  });
});
