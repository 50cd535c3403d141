import Database from 'better-sqlite3';
import { StartError } from './settings';
import { guarded } from './timers';

type Value = string | number | bigint | boolean | Buffer | null;
type Values = Value[] | [Record<string, Value>];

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
  close(): void;
}

/** A change of the tables. It runs once in each database, known by its name. */
export interface Step {
  name: string;
  sql: string;
}

export function openDatabase(file: string, steps: Step[]): Db {
  const raw = openFile(file);
  const statements = new Map<string, Database.Statement>();
  const transaction = raw.transaction((work: () => unknown) => work());
  let waiting: (() => void)[] = [];

  function statement(sql: string): Database.Statement {
    const known = statements.get(sql);
    if (known) return known;
    const made = raw.prepare(sql);
    statements.set(sql, made);
    return made;
  }

  function write<T>(work: () => T): T {
    const isOuter = !raw.inTransaction;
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
    get: <Row>(sql: string, ...values: Values) => statement(sql).get(...bound(values)) as Row | undefined,
    all: <Row>(sql: string, ...values: Values) => statement(sql).all(...bound(values)) as Row[],
    run: (sql, ...values) => statement(sql).run(...bound(values)).changes,
    insert(table, row) {
      const columns = Object.keys(row);
      db.run(`INSERT INTO ${table} (${columns.join()}) VALUES (:${columns.join(',:')})`, row);
    },
    write,
    afterCommit(work) {
      waiting.push(work);
      if (!raw.inTransaction) runWaiting();
    },
    close: () => void raw.close(),
  };
  bringUpToDate(raw, db, steps);
  return db;
}

function openFile(file: string): Database.Database {
  let raw: Database.Database | undefined;
  try {
    raw = new Database(file, { timeout: 5000 });
    const found = raw.pragma('quick_check(1)', { simple: true });
    if (found !== 'ok') throw new Error(String(found));
    raw.pragma('journal_mode = WAL');
    raw.pragma('synchronous = NORMAL');
    raw.pragma('foreign_keys = ON');
    return raw;
  } catch (error) {
    raw?.close();
    const code = error instanceof Database.SqliteError ? error.code : 'SQLITE_CORRUPT';
    if (code.startsWith('SQLITE_CORRUPT') || code === 'SQLITE_NOTADB') {
      throw new StartError(
        `The database ${file} is damaged. Nothing was changed: put a copy of it back, or move it away to start a new one.`,
      );
    }
    throw new StartError(`The database ${file} can't be opened: ${(error as Error).message}.`);
  }
}

function bringUpToDate(raw: Database.Database, db: Db, steps: Step[]): void {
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

/** SQLite has no truth values of its own. */
function bound(values: Values): unknown[] {
  return values.map((value) => {
    if (value === null || typeof value !== 'object' || Buffer.isBuffer(value)) return plain(value);
    return Object.fromEntries(Object.entries(value).map(([name, each]) => [name, plain(each)]));
  });
}

function plain(value: Value): Exclude<Value, boolean> {
  return typeof value === 'boolean' ? Number(value) : value;
}
