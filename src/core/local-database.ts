/** The app's SQLite database on the phone. Pass values as `values`, never as a part of `sql`. */
export interface LocalDatabase {
  query<T = Record<string, unknown>>(sql: string, values?: unknown[]): Promise<T[]>;
}

/** The columns of each table, without types. Phones that already have a table don't get columns that are added here. */
const TABLES: Record<string, string> = {
  records: 'name, groupname, url',
  message: 'id, title, message, type, domain, dataType, data, isRead, createTime, userId',
  download: 'id, filename, filepath, suffix, createTime, userId',
  partol_msg: 'id, taskId, dataId, answer, createTime, userId',
};

export interface Statement {
  id: number;
  sql: string;
  values: unknown[];
}
export interface Answer {
  id: number;
  rows?: Record<string, unknown>[];
  error?: string;
}

/** Opens `campus.db` in a worker, so that the app stays responsive on slow phones. */
export async function openLocalDatabase(): Promise<LocalDatabase> {
  const worker = new Worker(new URL('./local-database.worker', import.meta.url), { type: 'module' });
  const waiting = new Map<number, (answer: Answer) => void>();
  let lastId = 0;
  worker.onmessage = ({ data }: MessageEvent<Answer>) => {
    waiting.get(data.id)?.(data);
    waiting.delete(data.id);
  };
  const query = <T>(sql: string, values: unknown[] = []) =>
    new Promise<T[]>((resolve, reject) => {
      const id = ++lastId;
      waiting.set(id, ({ rows = [], error }) => (error ? reject(new Error(error)) : resolve(rows as T[])));
      worker.postMessage({ id, sql, values } satisfies Statement);
    });

  const tables = Object.entries(TABLES).map(([name, columns]) => `CREATE TABLE IF NOT EXISTS ${name} (${columns});`);
  try {
    await query(`BEGIN; ${tables.join(' ')} COMMIT;`);
    return { query };
  } catch (error) {
    worker.terminate();
    throw error;
  }
}
