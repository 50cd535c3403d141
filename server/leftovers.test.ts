import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { openDatabase } from './db';
import { createLeftovers, LEFTOVER_STEP } from './leftovers';

test('what is left of something large goes piece by piece, also after a restart', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kivo-left-'));
  const listens = { name: 'listens', sql: 'CREATE TABLE listens (post TEXT)' };
  const db = openDatabase(join(folder, 'kivo.db'), [LEFTOVER_STEP, listens]);
  const start = () => {
    const leftovers = createLeftovers(db);
    leftovers.add('post', (id) => {
      db.run('DELETE FROM listens WHERE rowid = (SELECT rowid FROM listens WHERE post = ? LIMIT 1)', id);
      return db.get('SELECT 1 FROM listens WHERE post = ?', id) !== undefined;
    });
    return leftovers;
  };
  const count = () => db.get<{ n: number }>('SELECT count(*) AS n FROM listens')!.n;
  for (const post of ['a', 'a', 'a', 'b']) db.insert('listens', { post });
  const before = start();
  before.remove('post', 'a');
  before.close();
  expect(count()).toBeGreaterThan(1);
  const after = start();
  onTestFinished(() => {
    after.close();
    db.close();
    rmSync(folder, { recursive: true });
  });
  after.goOn();
  await vi.waitFor(() => expect(count()).toBe(1));
  expect(db.get('SELECT 1 FROM leftovers')).toBeUndefined();
});

test('a failure, as on a full disk, holds up what is left for a while only', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const told = vi.spyOn(console, 'error').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'kivo-left-'));
  const db = openDatabase(join(folder, 'kivo.db'), [LEFTOVER_STEP]);
  const leftovers = createLeftovers(db);
  onTestFinished(() => {
    vi.useRealTimers();
    told.mockRestore();
    leftovers.close();
    db.close();
    rmSync(folder, { recursive: true });
  });
  const removeSome = vi
    .fn(() => false)
    .mockImplementationOnce(() => {
      throw new Error('database or disk is full');
    });
  leftovers.add('post', removeSome);
  db.insert('leftovers', { kind: 'post', id: 'a' });
  leftovers.goOn();
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce());
  expect(db.get('SELECT 1 FROM leftovers')).toBeDefined();
  await vi.advanceTimersByTimeAsync(10_000);
  await vi.waitFor(() => expect(db.get('SELECT 1 FROM leftovers')).toBeUndefined());
});
