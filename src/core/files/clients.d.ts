/** The types of the two storage clients, as far as the app uses them. */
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
        ContentType: string;
        /** Where an earlier call stopped. */
        UploadCheckpoint: unknown;
        ProgressCallback: (sent: number, total: number) => void;
        /** Called before the first part is sent. */
        ResumeCallback: (upload: { cancel(): void }, checkpoint: unknown) => void;
        EventCallback: (event: string) => void;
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
      /** In milliseconds, for each request. */
      timeout: number;
    });
    multipartUpload(
      key: string,
      file: File,
      options: {
        partSize: number;
        parallel: number;
        /** Where an earlier call stopped. */
        checkpoint: unknown;
        /** `checkpoint` is updated in place, and missing once the upload is complete. */
        progress: (share: number, checkpoint?: unknown) => Promise<void>;
      },
    ): Promise<{ res: { status: number; requestUrls: string[] } }>;
    /** Stops all uploads of this client. Parts that are already being sent still arrive. */
    cancel(): void;
  }
}
