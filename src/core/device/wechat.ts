import { deviceService } from './device';

export interface SharedPage {
  title: string;
  description: string;
  thumb: string;
  url: string;
}

/** If `share` or `authorize` fails, the error's message is WeChat's reason. */
export interface Wechat {
  installed(): Promise<boolean>;
  share(page: SharedPage, scene: 'session' | 'timeline'): Promise<void>;
  /**
   * Asks the user for authorization in WeChat. Callers must reject a reply with another `state`, because it belongs to
   * another request.
   */
  authorize(scope: string, state: string): Promise<{ code: string; state: string }>;
  /** Reads from WeChat's web service, which web pages can't access. */
  read(address: string): Promise<unknown>;
}

export const WECHAT = deviceService<Wechat>(
  'wechat',
  () => import('./wechat.phone').then((m) => new m.PhoneWechat()),
  () => import('./wechat.browser').then((m) => new m.NoWechat()),
);
