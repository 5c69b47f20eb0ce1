import type { Database, SqlValue } from '@sqlite.org/sqlite-wasm';
import type { Answer, Statement } from './local-database';

/**
 * Storage types that the app doesn't use. Some of them would log warnings, because the app's files are served without
 * the HTTP headers that these types need.
 */
const disable = { vfs: { opfs: true, 'opfs-vfs': true, 'opfs-wl': true, kvvfs: true } };
Object.assign(globalThis, { sqlite3ApiConfig: { disable } });

async function open(): Promise<Database> {
  const { default: start } = await import('@sqlite.org/sqlite-wasm');
  const locate = { locateFile: (file: string) => new URL(`wasm/${file}`, location.origin).href };
  const sqlite = await (start as (options: typeof locate) => ReturnType<typeof start>)(locate);
  const pool = await sqlite.installOpfsSAHPoolVfs({ name: 'campus' });
  return new pool.OpfsSAHPoolDb('/campus.db');
}

const database = open();
database.catch(() => undefined);

addEventListener('message', async ({ data: { id, sql, values } }: MessageEvent<Statement>) => {
  const answer: Answer = { id };
  try {
    const bind = values.length ? (values as SqlValue[]) : undefined;
    answer.rows = (await database).exec({ sql, bind, rowMode: 'object', returnValue: 'resultRows' });
  } catch (error) {
    answer.error = String(error);
  }
  postMessage(answer);
});
