/*
 * Implements the WeChat interface for browsers: `installed` resolves with false, and the other
 * methods return rejected promises rather than throw.
 */
import type { Wechat } from './wechat';

/** Browsers have no access to WeChat. */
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
