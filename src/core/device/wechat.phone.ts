/*
 * Hands sharing and authorization to the native plugin, and reads addresses with Capacitor's
 * native HTTP client, to which the browser's cross-origin rules don't apply.
 */
import { Capacitor, CapacitorHttp, registerPlugin } from '@capacitor/core';
import type { SharedPage, Wechat } from './wechat';

/** The native plugin that wraps the vendor's SDK. */
interface WechatPlugin {
  share(options: SharedPage & { scene: string }): Promise<void>;
  authorize(options: { scope: string; state: string }): Promise<{ code: string; state: string }>;
}

const Plugin = registerPlugin<WechatPlugin>('Wechat');

export class PhoneWechat implements Wechat {
  async installed(): Promise<boolean> {
    return Capacitor.isPluginAvailable('Wechat');
  }

  share(page: SharedPage, scene: 'session' | 'timeline'): Promise<void> {
    return Plugin.share({ ...page, scene });
  }

  authorize(scope: string, state: string): Promise<{ code: string; state: string }> {
    return Plugin.authorize({ scope, state });
  }

  async read(url: string): Promise<unknown> {
    const { data } = await CapacitorHttp.get({ url });
    // The client parses replies that are declared as JSON. Others arrive as text and are parsed
    // here, so text that isn't JSON rejects the promise.
    return typeof data === 'string' ? JSON.parse(data) : data;
  }
}
