import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

// Node's crypto has no single DES, and des.js has no types.
const { DES } = createRequire(import.meta.url)('des.js') as {
  DES: {
    create(options: { type: 'encrypt' | 'decrypt'; key: Uint8Array }): {
      update(data: Uint8Array): number[];
      final(): number[];
    };
  };
};

interface Keys {
  clientSecret: string;
  authKey: string;
  passKey: string;
  uploadKey: string;
}

/** The keys in the deployment file. The app is built with the same file. */
export const keys: Keys = (() => {
  for (const name of ['deployment.json', 'deployment.sample.json']) {
    try {
      return JSON.parse(readFileSync(new URL(`../${name}`, import.meta.url), 'utf8')) as Keys;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    }
  }
  throw new Error('deployment.sample.json is missing');
})();

function run(type: 'encrypt' | 'decrypt', data: Uint8Array, key: string): Buffer {
  const des = DES.create({ type, key: Buffer.from(key).subarray(0, 8) });
  return Buffer.from([...des.update(data), ...des.final()]);
}

export const encrypt = (data: unknown, key: string) =>
  run('encrypt', Buffer.from(JSON.stringify(data)), key).toString('base64');

/** Decrypts a JSON text. Throws if it was encrypted with another key. */
export const decrypt = (text: string, key: string): unknown =>
  JSON.parse(run('decrypt', Buffer.from(text, 'base64'), key).toString());
