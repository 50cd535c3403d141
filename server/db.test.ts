import { spawnSync } from 'node:child_process';
import {
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openDatabase } from './db';

let folder: string;
let file: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kivo-db-'));
  file = join(folder, 'kivo.db');
});
afterEach(() => rmSync(folder, { recursive: true }));

const table = { name: 'one', sql: 'CREATE TABLE one (value TEXT)' };
const values = (db: ReturnType<typeof openDatabase>) =>
  db.all<{ value: string }>('SELECT value FROM one').map((row) => row.value);

test('a step runs once, and later ones join an old database', () => {
  const first = openDatabase(file, [table]);
  first.run("INSERT INTO one VALUES ('kept')");
  first.close();
  const second = openDatabase(file, [table, { name: 'two', sql: 'ALTER TABLE one ADD COLUMN more TEXT' }]);
  expect(second.all('SELECT * FROM one')).toEqual([{ value: 'kept', more: null }]);
  second.close();
});

test('the log comes into the file without those who write, also after the disk has failed for a moment', async () => {
  const told = vi.spyOn(console, 'error').mockReturnValue();
  const db = openDatabase(file, [table]);
  const end = db.keepLogAside();
  const write = () => {
    const { size } = statSync(file);
    db.run('INSERT INTO one VALUES (?)', 'word '.repeat(5_000));
    return () => expect.poll(() => statSync(file).size).toBeGreaterThan(size);
  };
  await write()();

  // Nothing is moved while somebody still reads what was there before.
  const reader = openDatabase(file, [table]);
  reader.get('BEGIN');
  values(reader);
  const isMoved = write();
  const log = readFileSync(`${file}-wal`);
  truncateSync(`${file}-wal`);
  reader.get('COMMIT');
  await expect.poll(() => told.mock.calls.length).toBe(1);
  writeFileSync(`${file}-wal`, log);
  await isMoved();
  await end();
  expect(values(db)).toHaveLength(2);
  for (const each of [reader, db]) each.close();
});

test('bytes come back as they went, and a text loses nothing after a NUL', () => {
  const db = openDatabase(file, [{ name: 'two', sql: 'CREATE TABLE two (bytes BLOB, words TEXT)' }]);
  db.insert('two', { bytes: Buffer.from('secret'), words: 'one\0 two' });
  const row = db.get<{ bytes: Buffer; words: string }>('SELECT * FROM two')!;
  expect([`${row.bytes}`, row.words]).toEqual(['secret', 'one two']);
  expect(`${db.all<{ bytes: Buffer }>('SELECT bytes FROM two')[0]!.bytes}`).toBe('secret');
  db.close();
});

test('what a failed piece of work wrote and announced is gone', () => {
  const db = openDatabase(file, [table]);
  const heard: string[] = [];
  const say = (word: string) => {
    db.run('INSERT INTO one VALUES (?)', word);
    db.afterCommit(() => heard.push(word));
  };
  const failing = () =>
    db.write(() => {
      say('lost');
      throw new Error('no');
    });
  db.write(() => {
    say('first');
    expect(failing).toThrow('no');
    say('last');
    expect(heard).toEqual([]);
  });
  expect(failing).toThrow('no');
  expect(heard).toEqual(['first', 'last']);
  expect(values(db)).toEqual(['first', 'last']);
  db.close();
});

test.each([
  ['something else', (_: Buffer) => Buffer.from('this is no database, but it may be dear to somebody')],
  ['cut short', (whole: Buffer) => whole.subarray(0, whole.length - 6000)],
  ['overwritten', (whole: Buffer) => whole.fill(0xee, 4096, 12_000)],
  ['without its list of tables', (whole: Buffer) => whole.fill(0xee, 200, 4096)],
])('a database that is %s stops the start and stays as it is, with its log', (_, damage) => {
  const db = openDatabase(join(folder, 'running.db'), [table]);
  db.write(() => {
    for (let row = 0; row < 500; row += 1) db.run('INSERT INTO one VALUES (?)', `${row}`.repeat(40));
  });
  db.get('PRAGMA wal_checkpoint(TRUNCATE)');
  db.run("INSERT INTO one VALUES ('only in the log')");
  const files = new Map([
    [file, Buffer.from(damage(readFileSync(join(folder, 'running.db'))))],
    [`${file}-wal`, readFileSync(join(folder, 'running.db-wal'))],
  ]);
  db.close();
  for (const [path, bytes] of files) writeFileSync(path, bytes);

  // A program of its own: what it has open is closed for good when it ends.
  const args = ['--import', 'tsx', 'server/main.ts'];
  const env = { ...process.env, KIVO_DATA: folder, KIVO_PORT: '0' };
  const { status, stderr } = spawnSync(process.execPath, args, { env, encoding: 'utf8' });
  expect([status, stderr]).toEqual([1, expect.stringContaining(`${file} is damaged. Nothing was changed`)]);
  for (const [path, bytes] of files) expect(readFileSync(path).equals(bytes)).toBe(true);
});

test('a damaged copy that is put in the place of a large database that was closed well is found, too', () => {
  const open = () => openDatabase(file, [table]);
  const db = open();
  db.run('INSERT INTO one VALUES (zeroblob(100000000))');
  db.close();
  open().close();
  writeFileSync(`${file}-copy`, readFileSync(file).fill(0xee, 200, 4096));
  renameSync(`${file}-copy`, file);
  expect(open).toThrow('is damaged');
});

test('a database that is damaged while it is open is found at the next start', () => {
  const open = () => openDatabase(file, [table]);
  const db = open();
  for (let row = 0; row < 500; row += 1) db.run('INSERT INTO one VALUES (?)', `${row}`.repeat(40));
  db.get('PRAGMA wal_checkpoint(TRUNCATE)');
  writeFileSync(file, readFileSync(file).fill(0xee, 12_000, 16_000));
  db.close();
  expect(open).toThrow('is damaged');
});
