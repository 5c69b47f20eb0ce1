import { deviceService } from './device';

export interface SharedPage {
  title: string;
  description: string;
  thumb: string;
  url: string;
}

/** What the app asks of WeChat. The vendor's client goes behind it; a failure's message is WeChat's reason. */
export interface Wechat {
  installed(): Promise<boolean>;
  share(page: SharedPage, scene: 'session' | 'timeline'): Promise<void>;
  /** Lets the user agree in WeChat; the answer carries the state that was sent, if it is the answer to this request. */
  authorize(scope: string, state: string): Promise<{ code: string; state: string }>;
  /** Reads from WeChat's web service, which answers no web page. */
  read(address: string): Promise<unknown>;
}

export const WECHAT = deviceService<Wechat>(
  'wechat',
  () => import('./wechat.phone').then((m) => new m.PhoneWechat()),
  () => import('./wechat.browser').then((m) => new m.NoWechat()),
);
