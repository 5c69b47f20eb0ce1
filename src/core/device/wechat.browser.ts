import type { Wechat } from './wechat';

/** There is no WeChat beside a browser that could answer. */
export class NoWechat implements Wechat {
  async installed(): Promise<boolean> {
    return false;
  }

  share(): Promise<never> {
    return Promise.reject(new Error('没有微信'));
  }

  authorize(): Promise<never> {
    return Promise.reject(new Error('没有微信'));
  }

  read(): Promise<never> {
    return Promise.reject(new Error('没有微信'));
  }
}
