import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import {
  DatabaseSync,
  enhance,
  type DatabaseSyncInstance,
  type StatementSyncInstance,
} from '@photostructure/sqlite';
import { StartError } from './settings';
import { guarded } from './timers';

type Value = string | number | bigint | boolean | Buffer | null;
export type Values = Value[] | [Record<string, Value>];

/** The one database. Values are always bound: by place (?) or by name (:name). A list is bound as JSON: `IN (SELECT value FROM json_each(?))`. */
export interface Db {
  get<Row>(sql: string, ...values: Values): Row | undefined;
  all<Row>(sql: string, ...values: Values): Row[];
  /** Answers how many rows changed. */
  run(sql: string, ...values: Values): number;
  /** Adds one row. Table and columns are names of the code's own, never anybody's input. */
  insert(table: string, row: Record<string, Value>): void;
  /** All of the work or nothing. Inside another one it joins that. */
  write<T>(work: () => T): T;
  /** Runs once what has been written is there to stay; at once outside a transaction. */
  afterCommit(work: () => void): void;
  /**
   * From now on a thread of its own moves the log into the database file, and writing never waits for it. Answers how
   * to end that.
   */
  keepLogAside(): () => Promise<unknown>;
  close(): void;
}

/** A change of the tables. It runs once in each database, known by its name. */
export interface Step {
  name: string;
  sql: string;
}

type Raw = ReturnType<typeof openFile>;

/** What is read again and again stays in memory, and large deletions needn't write the same pages many times. */
const CACHE_KB = 65_536;
/** What a damaged file is refused with. The lowest byte of an error's number is its kind. */
const CORRUPT = 11;
const NO_DATABASE = 26;
/** Smaller files are read for damage at each start, within half a second. */
const LONG_TO_READ = 100_000_000;

export function openDatabase(file: string, steps: Step[]): Db {
  const raw = openFile(file);
  const statements = new Map<string, StatementSyncInstance>();
  const transaction = raw.transaction((work: () => unknown) => work());
  let waiting: (() => void)[] = [];

  function statement(sql: string): StatementSyncInstance {
    const known = statements.get(sql);
    if (known) return known;
    const made = raw.prepare(sql);
    statements.set(sql, made);
    return made;
  }

  function write<T>(work: () => T): T {
    const isOuter = !raw.isTransaction;
    const before = waiting.length;
    let result: T;
    try {
      result = transaction.immediate(work) as T;
    } catch (error) {
      waiting.length = before;
      throw error;
    }
    if (isOuter) runWaiting();
    return result;
  }

  function runWaiting() {
    const due = waiting;
    waiting = [];
    due.forEach(guarded);
  }

  const db: Db = {
    get<Row>(sql: string, ...values: Values) {
      const row = statement(sql).get(...bound(values));
      return row && (withBuffers(row) as Row);
    },
    all: <Row>(sql: string, ...values: Values) =>
      statement(sql)
        .all(...bound(values))
        .map(withBuffers) as Row[],
    run: (sql, ...values) => Number(statement(sql).run(...bound(values)).changes),
    insert(table, row) {
      const columns = Object.keys(row);
      db.run(`INSERT INTO ${table} (${columns.join()}) VALUES (:${columns.join(',:')})`, row);
    },
    write,
    afterCommit(work) {
      waiting.push(work);
      if (!raw.isTransaction) runWaiting();
    },
    keepLogAside() {
      const keeper = new Worker(join(__dirname, 'logKeeper.mjs'), { workerData: file, execArgv: [] });
      db.get('PRAGMA wal_autocheckpoint = 0');
      keeper.unref();
      keeper.on('message', (failure) => console.error(failure));
      keeper.on('error', (error) => {
        console.error(error);
        db.get('PRAGMA wal_autocheckpoint = 1000');
      });
      const ended = new Promise((resolve) => keeper.once('exit', resolve));
      return () => {
        keeper.ref();
        keeper.postMessage('end');
        return ended;
      };
    },
    close() {
      // Closing alone would leave the log beside the file, which must be the whole database again.
      raw.exec('PRAGMA wal_checkpoint(TRUNCATE)');
      raw.close();
      noteWhole(file);
    },
  };
  bringUpToDate(raw, db, steps);
  return db;
}

function openFile(file: string) {
  let raw: DatabaseSyncInstance | undefined;
  try {
    refuseDamaged(file);
    raw = new DatabaseSync(file, { timeout: 5000, allowUnknownNamedParameters: true });
    raw.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON');
    raw.exec(`PRAGMA cache_size = -${CACHE_KB}`);
    return enhance(raw);
  } catch (error) {
    raw?.close();
    if (error instanceof StartError) throw error;
    throw new StartError(`The database ${file} can't be opened: ${(error as Error).message}.`);
  }
}

/** Says that the file is whole as it lies there, so that the next start needn't read all of it. */
function noteWhole(file: string): void {
  try {
    if (statSync(file).size > LONG_TO_READ) writeFileSync(`${file}-whole`, stateOf(file));
  } catch {
    // Then the next start reads it.
  }
}

/** Whoever writes to the file, or puts another one there, changes this. */
function stateOf(file: string): string {
  const { ino, size, mtimeNs } = statSync(file, { bigint: true });
  return `${ino} ${size} ${mtimeNs}`;
}

function isNotedWhole(file: string): boolean {
  try {
    return readFileSync(`${file}-whole`, 'utf8') === stateOf(file);
  } catch {
    return false;
  }
}

/** Opens the file for reading only: else closing it would move the log into the damaged file. */
function refuseDamaged(file: string): void {
  if (!existsSync(file) || isNotedWhole(file)) return;
  let raw: DatabaseSyncInstance | undefined;
  let found = 'ok';
  try {
    raw = new DatabaseSync(file, { timeout: 5000, readOnly: true });
    found = (raw.prepare('PRAGMA quick_check(1)').get() as { quick_check: string }).quick_check;
  } catch (error) {
    const { errcode = 0, message } = error as Error & { errcode?: number };
    // Other errors come up again when the database is opened for use.
    if ([CORRUPT, NO_DATABASE].includes(errcode & 0xff)) found = message;
  } finally {
    raw?.close();
  }
  if (found === 'ok') return;
  // "With all files": a log left behind would be written into the copy.
  throw new StartError(
    `The database ${file} is damaged. Nothing was changed: move it away, with all files whose names begin like that, ` +
      'then put a copy back or start a new one.',
  );
}

function bringUpToDate(raw: Raw, db: Db, steps: Step[]): void {
  raw.exec('CREATE TABLE IF NOT EXISTS steps (name TEXT PRIMARY KEY, applied_at INTEGER NOT NULL)');
  const applied = new Set(db.all<{ name: string }>('SELECT name FROM steps').map((row) => row.name));
  db.write(() => {
    for (const { name, sql } of steps) {
      if (applied.has(name)) continue;
      applied.add(name);
      raw.exec(sql);
      db.run('INSERT INTO steps (name, applied_at) VALUES (?, unixepoch())', name);
    }
  });
}

function bound(values: Values): unknown[] {
  return values.map((value) => {
    if (value === null || typeof value !== 'object' || Buffer.isBuffer(value)) return plain(value);
    return Object.fromEntries(Object.entries(value).map(([name, each]) => [name, plain(each)]));
  });
}

/** The driver would end a text at its first NUL, and so lose what follows. */
function plain(value: Value): Value {
  return typeof value === 'string' && value.includes('\0') ? value.replaceAll('\0', '') : value;
}

/** The driver answers bytes without the ways of a Buffer: as a text they would be a row of numbers. */
function withBuffers(row: Record<string, unknown>): Record<string, unknown> {
  for (const name in row) {
    const value = row[name];
    if (value instanceof Uint8Array) row[name] = Buffer.from(value.buffer, value.byteOffset, value.length);
  }
  return row;
}
