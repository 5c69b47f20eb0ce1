import file from '../../deployment.json' with { type: 'json' };

/** Contact details on the support page. */
export interface Support {
  phone: string;
  mail: string;
  /** The last line of the page. */
  operator: string;
}

/** Credentials for the push services of phone makers. */
export interface PushChannels {
  xiaomiId: string;
  xiaomiKey: string;
  oppoKey: string;
  oppoSecret: string;
}

interface Stages {
  production: string;
  test: string;
}

interface Deployment {
  /**
   * Whether to use the `production` addresses. Otherwise, the app is marked as a test version, and has the pages in
   * `src/pages/laboratory`.
   */
  isProdution: boolean;
  /** The platform: accounts, relations, rights, apps. */
  gatewayUrl: Stages;
  /** The business platform, the module services, and further services such as attendance. */
  businessUrl: Stages;
  /** Service for the patrols of school police. */
  siginUrl: string;
  /** Service for the monthly reports of school police. */
  pinspectionUrl: string;
  /** Server of the default help pages. */
  staticUrl: string;
  /** Server that relays one-key alarms. */
  alarmUrl: string;
  /** Code that users enter to send a one-key alarm. Without this setting, no alarm can be sent. */
  alarmCode?: string;
  /** Authenticates the app at the platform. */
  clientSecret: string;
  /** Encrypts the sign-in request. */
  authKey: string;
  /** Encrypts other requests about SMS codes and passwords. */
  passKey: string;
  /** Decrypts the upload configuration. */
  uploadKey: string;

  /** Service that shows documents as web pages. */
  previewUrl?: string;
  /** Part of the host name of a storage that creates no cover pictures for videos. */
  obsHost?: string;
  /** The app's account at WeChat. `thumb` is the picture of shared pages. */
  wechat?: { url: string; appId: string; appSecret: string; thumb: string };
  support?: Support;
  /** Credentials for pushes through the phone makers' services. */
  pushChannels?: PushChannels;
}

export const deployment: Deployment = file;
