import type { Core } from '../core';
import { now } from '../ids';
import { postStats, type PostKind } from './stats';
import { addToSums } from './sums';

export type Mark = 'like' | 'save' | 'repost' | 'interested' | 'not_interested';
export type Act = 'share_dm' | 'share_external' | 'profile' | 'follow';

/** Answers whether that changed anything. */
export function setMark(
  { db }: Core,
  kind: PostKind,
  id: string,
  account: string,
  mark: Mark,
  on: boolean,
): boolean {
  if (!on) {
    const sql = 'DELETE FROM post_marks WHERE kind = ? AND post_id = ? AND mark = ? AND account_id = ?';
    return db.run(sql, kind, id, mark, account) > 0;
  }
  const row = [kind, id, mark, account, now()];
  const sql = `INSERT OR IGNORE INTO post_marks (kind, post_id, mark, account_id, created_at)
    VALUES (?, ?, ?, ?, ?)`;
  return db.run(sql, ...row) > 0;
}

const SHOWN = { like: 'liked', save: 'saved', repost: 'reposted' } as const;

/** For the other phones of whoever pressed it on `page`. */
export function tellMark(
  { emit }: Core,
  id: string,
  account: string,
  mark: keyof typeof SHOWN,
  on: boolean,
  page: string,
): void {
  emit(account, { type: 'post_mark', id, [SHOWN[mark]]: on }, page);
}

/** Likes, reposts and shares go with the account; whoever has one of the posts on show is told. */
export function takeBackMarks(core: Core, account: string): void {
  const { db } = core;
  const rows = db.all<{ kind: PostKind; id: string; mark: 'like' | 'repost' }>(
    `SELECT kind, post_id AS id, mark FROM post_marks
     WHERE account_id = ? AND kind IN ('voice', 'moment') AND mark IN ('like', 'repost')`,
    account,
  );
  db.run('DELETE FROM post_marks WHERE account_id = ?', account);
  for (const { kind, id, mark } of rows) {
    const left = countMarks(core, kind, id, mark);
    postStats(core, kind, id, mark === 'like' ? { likes: left } : { reposts: left });
  }
  const shared = db.all<{ kind: PostKind; id: string }>(
    `SELECT DISTINCT kind, post_id AS id FROM post_acts
     WHERE account_id = ? AND act IN ('share_dm', 'share_external')`,
    account,
  );
  db.run('DELETE FROM post_acts WHERE account_id = ?', account);
  for (const { kind, id } of shared) postStats(core, kind, id, { shares: countShares(core, kind, id) });
}

export function countMarks({ db }: Core, kind: PostKind, id: string, mark: Mark): number {
  const sql = 'SELECT count(*) AS n FROM post_marks WHERE kind = ? AND post_id = ? AND mark = ?';
  return db.get<{ n: number }>(sql, kind, id, mark)?.n ?? 0;
}

/** `account` is null where nobody knows any more who it was. */
export function addAct({ db }: Core, kind: PostKind, id: string, act: Act, account: string | null): void {
  db.insert('post_acts', { kind, post_id: id, act, account_id: account, created_at: now() });
}

export function countShares({ db }: Core, kind: PostKind, id: string): number {
  const sql = `SELECT count(*) AS n FROM post_acts
    WHERE kind = ? AND post_id = ? AND act IN ('share_dm', 'share_external')`;
  return db.get<{ n: number }>(sql, kind, id)?.n ?? 0;
}

export interface Watch {
  kind: PostKind;
  post_id: string;
  author_id: string;
  viewer_id: string;
  source: string;
  is_view: boolean;
  watch_s: number;
  /** The furthest point that was reached, 0 to 1. */
  fraction: number;
  replays: number;
}

/** Notes that a post stood on somebody's screen; what authors see of their own posts never counts. */
export function addWatch({ db }: Core, watch: Watch, time = now()): void {
  if (watch.viewer_id === watch.author_id) return;
  db.insert('post_watches', { ...watch, created_at: time });
  addToSums(db, watch.kind, watch.post_id);
  db.run(
    'INSERT OR IGNORE INTO active_hours (account_id, hour) VALUES (?, ?)',
    watch.viewer_id,
    Math.floor(time / 3600),
  );
}
