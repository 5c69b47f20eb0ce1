/** As much of the two storage clients as the app uses. */
declare module 'esdk-obs-browserjs' {
  interface Answer {
    CommonMsg: { Status: number; Message: string };
  }
  export default class ObsClient {
    constructor(options: { access_key_id: string; secret_access_key: string; server: string; timeout: number });
    uploadFile(
      file: {
        Bucket: string;
        Key: string;
        SourceFile: File;
        PartSize: number;
        ProgressCallback: (sent: number, total: number) => void;
      },
      done: (error: unknown, answer?: Answer) => void,
    ): void;
  }
}

declare module 'ali-oss/dist/aliyun-oss-sdk.js' {
  export default class OSS {
    constructor(options: {
      accessKeyId: string;
      accessKeySecret: string;
      stsToken: string;
      bucket: string;
      region: string;
      secure: boolean;
    });
    multipartUpload(
      key: string,
      file: File,
      options: { progress: (share: number) => Promise<void> },
    ): Promise<{ res: { status: number; requestUrls: string[] } }>;
  }
}
