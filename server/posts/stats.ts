import type { PollEvent, PostStats } from '#/contract/events';
import type { Core } from '../core';
import type { Db } from '../db';
import { commentCount, openTo } from '../people/rights';
import { guarded, repeat } from '../timers';

export type PostKind = 'voice' | 'moment';
type Kind = PostKind | 'person';

export interface ChangedCounts {
  likes?: number;
  /** Any number says that they are others now: each viewer is told how many they find. */
  comments?: number;
  views?: number;
  shares?: number;
  reposts?: number;
}

/** By post or person: who was sent them, and when. It lives as long as the server runs. */
interface Shown {
  viewers: Map<string, Map<string, number>>;
  waiting: Map<string, PostStats>;
  /** What left somebody's screen because they may not see it any more, by author and viewer. */
  withheld: Map<string, { at: number; posts: [kind: PostKind, id: string][] }>;
  timer: NodeJS.Timeout | undefined;
}

const GATHER_MS = 1000;
const FORGET_MS = 6 * 3_600_000;
/** Nobody has scrolled further down within one opening of the app. */
const WITHHELD_MOST = 500;
const SWEEP_MS = 10 * 60_000;
/** The app pings every 10 seconds while it is open. */
const ONLINE_SECONDS = 30;
const shownBy = new WeakMap<Db, Shown>();

/**
 * Call it for each post sent to somebody, and for its author and other people shown: `viewer` hears of their changes.
 */
export function servedTo(core: Core, kind: Kind, id: string, viewer: string): void {
  const { viewers } = shownIn(core);
  const key = keyOf(kind, id);
  const known = viewers.get(key);
  if (known) known.set(viewer, Date.now());
  else viewers.set(key, new Map([[viewer, Date.now()]]));
}

/** Tells whoever has the post on show of its new counts; changes within a second go out together. */
export function postStats(core: Core, kind: PostKind, id: string, counts: ChangedCounts): void {
  core.db.afterCommit(() => {
    const shown = shownIn(core);
    const key = keyOf(kind, id);
    const about = kind === 'moment' ? { id, kind } : { id };
    shown.waiting.set(key, { ...shown.waiting.get(key), ...about, ...counts });
    shown.timer ??= setTimeout(() => guarded(() => sendStats(core, shown)), GATHER_MS).unref();
  });
}

/**
 * Call it when a block between two people begins or ends: each finds fewer or more comments below the posts on show.
 */
export function commentsParted(core: Core, one: string, other: string): void {
  const { viewers } = shownIn(core);
  const commented = core.db.all<{ kind: PostKind; id: string; author: string }>(
    'SELECT DISTINCT kind, post_id AS id, author_id AS author FROM comments WHERE author_id IN (?, ?)',
    one,
    other,
  );
  for (const { kind, id, author } of commented) {
    const reader = author === one ? other : one;
    if (viewers.get(keyOf(kind, id))?.has(reader)) postStats(core, kind, id, { comments: 0 });
  }
}

/** Tells the person's own phones and whoever has them on show how they look now. */
export function lookChanged(core: Core, id: string): void {
  core.emit(audience(core, 'person', id, id), { type: 'person', user: core.people.summary(id) });
}

/** Takes the post off the screens of everybody who has it on show. */
export function postRemoved(core: Core, kind: PostKind, id: string, author: string): void {
  core.emit(audience(core, kind, id, author), news('post_removed', kind, id));
  core.db.afterCommit(() => void shownIn(core).viewers.delete(keyOf(kind, id)));
}

/** Takes the author's posts off the screens of somebody who may not see them any more. */
export function withholdPosts(core: Core, author: string, viewer: string): void {
  if (core.people.canSee(viewer, author)) return;
  const { viewers, withheld } = shownIn(core);
  viewers.get(keyOf('person', author))?.delete(viewer);
  const posts = (['voice', 'moment'] as const).flatMap((kind) =>
    (core.content.of(kind)?.ofAuthor(author, WITHHELD_MOST) ?? [])
      .filter(({ id }) => viewers.get(keyOf(kind, id))?.delete(viewer))
      .map(({ id }): [PostKind, string] => [kind, id]),
  );
  if (posts.length === 0) return;
  for (const post of posts) core.emit(viewer, news('post_removed', ...post));
  withheld.set(`${author} ${viewer}`, { at: Date.now(), posts });
}

/** The viewer may see the author's posts again: they come back into loaded lists. */
export function returnPosts(core: Core, author: string, viewer: string): void {
  if (!core.people.canSee(viewer, author)) return;
  const { withheld } = shownIn(core);
  const key = `${author} ${viewer}`;
  for (const post of withheld.get(key)?.posts ?? []) core.emit(viewer, news('post_returned', ...post));
  withheld.delete(key);
}

/** The account is public now: the posts come back to everybody from whom they were withheld. */
export function returnAllPosts(core: Core, author: string): void {
  for (const key of [...shownIn(core).withheld.keys()]) {
    const [by, viewer = ''] = key.split(' ');
    if (by === author) returnPosts(core, author, viewer);
  }
}

function news(type: 'post_removed' | 'post_returned', kind: PostKind, id: string): PollEvent {
  return kind === 'moment' ? { type, id, kind } : { type, id };
}

/**
 * Takes the post off the screens of all who may not see it any more, or brings it back to those who may see it again.
 */
export function postHidden(core: Core, kind: PostKind, id: string, author: string, isHidden: boolean): void {
  if (!shownIn(core).viewers.has(keyOf(kind, id))) return;
  const others = audience(core, kind, id, author);
  others.delete(author);
  const open = letIn(core, author, others);
  if (isHidden) for (const viewer of open) others.delete(viewer);
  core.emit(isHidden ? others : open, news(isHidden ? 'post_removed' : 'post_returned', kind, id));
}

function sendStats(core: Core, shown: Shown): void {
  const items = [...shown.waiting.values()];
  shown.waiting = new Map();
  shown.timer = undefined;
  const byViewer = new Map<string, PostStats[]>();
  for (const item of items) {
    const kind = item.kind ?? 'voice';
    const post = core.content.of(kind)?.find(item.id);
    if (!post) continue;
    const commentsFor = commentsUnder(core, kind, item.id);
    for (const viewer of letIn(core, post.author_id, audience(core, kind, item.id, post.author_id))) {
      const theirs = item.comments === undefined ? item : { ...item, comments: commentsFor(viewer) };
      const told = byViewer.get(viewer);
      if (told) told.push(theirs);
      else byViewer.set(viewer, [theirs]);
    }
  }
  core.db.write(() => {
    for (const [viewer, theirs] of byViewer) core.emit(viewer, { type: 'post_stats', items: theirs });
  });
}

/** Those of the viewers who may see the author's posts as things stand now. */
function letIn({ db }: Core, author: string, viewers: Set<string>): string[] {
  const rows = db.all<{ id: string }>(
    `SELECT value AS id FROM json_each(:viewers) CROSS JOIN accounts AS authors ON authors.id = :author
     WHERE value = :author OR (${openTo('value')})`,
    { author, viewers: JSON.stringify([...viewers]) },
  );
  return rows.map(({ id }) => id);
}

/** Answers how many comments a viewer finds: all who are part of no block find the same, counted once. */
function commentsUnder({ db }: Core, kind: PostKind, post: string): (viewer: string) => number {
  const sql = `SELECT ${commentCount(':kind', ':post')} AS n`;
  const countFor = (me: string) => db.get<{ n: number }>(sql, { me, kind, post })?.n ?? 0;
  const isInBlock = 'SELECT 1 FROM blocks WHERE blocker_id = :me OR blocked_id = :me';
  let usual: number | undefined;
  return (me) => (db.get(isInBlock, { me }) ? countFor(me) : (usual ??= countFor(me)));
}

/** The author, and everyone online who was sent the post. For a person, `id` and `author` are the same. */
function audience(core: Core, kind: Kind, id: string, author: string): Set<string> {
  const served = shownIn(core).viewers.get(keyOf(kind, id)) ?? new Map<string, number>();
  const online = core.db.all<{ id: string }>(
    'SELECT id FROM accounts WHERE id IN (SELECT value FROM json_each(?)) AND last_seen > unixepoch() - ?',
    JSON.stringify([...served.keys()]),
    ONLINE_SECONDS,
  );
  const recently = Date.now() - ONLINE_SECONDS * 1000;
  const here = [...served].filter(([viewer, at]) => at > recently || core.events.isListening(viewer));
  return new Set([author, ...online.map((row) => row.id), ...here.map(([viewer]) => viewer)]);
}

function shownIn(core: Core): Shown {
  const known = shownBy.get(core.db);
  if (known) return known;
  const shown: Shown = { viewers: new Map(), waiting: new Map(), withheld: new Map(), timer: undefined };
  shownBy.set(core.db, shown);
  const stopSweep = repeat(() => forgetOld(shown), SWEEP_MS);
  core.onStop(() => {
    stopSweep();
    clearTimeout(shown.timer);
  });
  return shown;
}

function forgetOld({ viewers, withheld }: Shown): void {
  const oldest = Date.now() - FORGET_MS;
  for (const [key, served] of viewers) {
    for (const [viewer, at] of served) if (at < oldest) served.delete(viewer);
    if (served.size === 0) viewers.delete(key);
  }
  for (const [key, { at }] of withheld) if (at < oldest) withheld.delete(key);
}

const keyOf = (kind: Kind, id: string) => `${kind} ${id}`;
