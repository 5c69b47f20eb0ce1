import file from '../../deployment.json' with { type: 'json' };

/** Who answers to the users. */
export interface Support {
  phone: string;
  mail: string;
  /** The line at the foot of the support page. */
  operator: string;
}

/** Names the app to the phone makers' own push services. */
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

/** What makes the same app another installation: addresses, credentials and keys. */
interface Deployment {
  /** Chooses between the two addresses below; screens of a test installation say what they are. */
  isProdution: boolean;
  /** The platform: accounts, relations, rights, apps. */
  gatewayUrl: Stages;
  /** The business platform and the features' services. */
  businessUrl: Stages;
  /** Sign-in of school police at schools. */
  siginUrl: string;
  /** Inspection reports of school police. */
  pinspectionUrl: string;
  /** Host of the help pages. */
  staticUrl: string;
  /** Relays the one-key alarm. */
  alarmUrl: string;
  /** Confirms a one-key alarm; while it is empty, none goes out. */
  alarmCode?: string;
  /** With it the app proves itself to the platform. */
  clientSecret: string;
  /** Enciphers the sign-in request. */
  authKey: string;
  /** Enciphers whatever else holds a code or a password. */
  passKey: string;
  /** Deciphers where uploads go. */
  uploadKey: string;

  /** Shows office documents and the like as web pages. */
  previewUrl?: string;
  /** Part of the hosts of the one storage that takes no pictures out of clips. */
  obsHost?: string;
  /** The app as WeChat knows it, and the picture beside a page that is shared there. */
  wechat?: { url: string; appId: string; appSecret: string; thumb: string };
  support?: Support;
  /** Without them phones have only the push service's own connection. */
  pushChannels?: PushChannels;
}

export const deployment: Deployment = file;
