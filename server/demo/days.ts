import type { Body, Path, Reply } from '#/contract';
import type { App } from '../app';
import { addUpAnew } from '../posts/sums';
import { PEOPLE, STORY_COMMENTS, type Name } from './people';

/** One of the calls that a person's phone would make. */
export type Call = <P extends Path>(by: Name, path: P, body: Body<P>) => Promise<Reply<P>>;

const VISITS = ['home', 'foryou', 'profile'];
const SHARES_HEARD = [1, 0.4, 1, 0.75, 0.1, 1, 0.55];

/**
 * Everybody hears, watches and likes what the others publish, as if it had taken them the days since then.
 * `screenshot` is an upload of Sam's, for a report.
 */
export async function passTheDays(app: App, call: Call, screenshot: string): Promise<void> {
  for (const [index, { username }] of PEOPLE.entries()) {
    await hearVoices(call, username, index);
    await watchMoments(call, username, index);
  }
  await watchStory(call, 'maya');
  await countMinutes(call, 'maya');
  await writeToTheTeam(call, screenshot);
  spreadOverDays(app);
  spreadChats(app);
}

async function hearVoices(call: Call, by: Name, index: number): Promise<void> {
  const { posts } = await call(by, '/feed', {
    before: null,
    exclude: null,
    limit: 50,
    scope: 'home',
    paged: true,
  });
  // A third stays unheard, so that the voice reel begins with something new, and never with a covered voice.
  const heard = posts.filter(({ mine, blurred }, place) => !mine && (blurred || (place + index) % 3 > 0));
  for (const [visit, source] of VISITS.entries()) {
    const events = heard
      .filter((_, place) => (place + index + visit) % (visit + 1) === 0)
      .map(({ id: post_id, duration_s }, position) => {
        const listen_fraction = SHARES_HEARD[(position + index + visit) % SHARES_HEARD.length] ?? 1;
        const replays = (position + index) % 9 === 0 ? 1 : 0;
        const dwell_s = duration_s * (listen_fraction + replays);
        return { post_id, dwell_s, listen_fraction, replays, actions: [], position };
      });
    await call(by, '/feed/events', { events, sid: null, feed_id: null, source });
  }
  for (const [place, { id: post_id }] of heard.entries()) {
    const mark = { post_id, on: true };
    if ((place + index) % 5 < 3) await call(by, '/like', mark);
    if ((place + index) % 8 === 0) await call(by, '/posts/repost', mark);
    if ((place + index) % 7 === 0) await call(by, '/posts/save', mark);
  }
}

async function watchMoments(call: Call, by: Name, index: number): Promise<void> {
  const { posts } = await call(by, '/visual/feed', { before: null, limit: 50 });
  const watched = posts.filter(({ mine }, place) => !mine && (place + index) % 4 > 0);
  const events = watched.map(({ id: post_id, duration_s }, place) => {
    const watch_ms = 1000 * (duration_s || 2 + place);
    const view = { event_type: 'view', source: 'foryou', watch_fraction: 1 } as const;
    return { post_id, ...view, dwell_ms: watch_ms, watch_ms };
  });
  await call(by, '/visual/feed/events', { events });
  for (const [place, { id: post_id }] of watched.entries()) {
    if ((place + index) % 3 > 0) await call(by, '/visual/like', { post_id, on: true });
    if ((place + index) % 5 === 0) await call(by, '/visual/save', { post_id, on: true });
  }
}

async function watchStory(call: Call, author: Name): Promise<void> {
  const story_id = (await call(author, '/stories/of_user', { username: author })).group?.items[0]?.id ?? '';
  for (const [by, text] of STORY_COMMENTS) {
    await call(by, '/stories/view', { story_id });
    await call(by, '/stories/like', { story_id, on: true });
    await call(by, '/stories/comment', { story_id, text, parent_id: null });
  }
}

/** The minutes of the last days, as the phone counts them. */
async function countMinutes(call: Call, by: Name): Promise<void> {
  for (const [ago, minutes] of [24, 41, 18, 33, 52, 27].entries()) {
    const date = new Date();
    date.setDate(date.getDate() - ago - 1);
    // Swedish days are written as the app writes them.
    await call(by, '/usage/log', { seconds: minutes * 60, day: date.toLocaleDateString('sv') });
  }
}

/** So that an administrator has something to look after. */
async function writeToTheTeam(call: Call, screenshot: string): Promise<void> {
  const { posts } = await call('sam', '/posts/user', { username: 'tomas', before: null });
  const post_id = posts.find(({ blurred }) => blurred)?.id ?? '';
  const detail = 'Good that it is covered. Could it be less in the morning?';
  const report = { reason: 'violence_or_dangerous_content', detail } as const;
  await call('sam', '/posts/report', { ...report, shots: [screenshot], post_id });
  const text = 'Can I change the caption of a post after I shared it?';
  await call('tomas', '/support/create', { text, shots: [] });
}

/** Spreads what people just did with the posts over the time since each was published. */
function spreadOverDays({ db }: App): void {
  const published = (table: string) => `coalesce(
    (SELECT created_at FROM voice_posts WHERE id = ${table}.post_id),
    (SELECT created_at FROM moments WHERE id = ${table}.post_id))`;
  // Most of it happens soon after publishing.
  const chance = '(abs(random()) % 1000 / 1000.0)';
  const later = (table: string, part: string) =>
    `${published(table)} + (unixepoch() - ${published(table)}) * ${part}`;
  db.write(() => {
    for (const table of ['post_watches', 'post_marks']) {
      db.run(`UPDATE ${table} SET created_at = ${later(table, `${chance} * ${chance}`)}`);
    }
    const before = `(SELECT count(*) FROM comments AS older
      WHERE older.post_id = comments.post_id AND older.rowid < comments.rowid)`;
    db.run(`UPDATE comments SET created_at = ${later('comments', `(0.1 + 0.1 * ${before})`)}`);
    addUpAnew(db);
    db.run('INSERT OR IGNORE INTO active_hours SELECT viewer_id, created_at / 3600 FROM post_watches');
    db.run(`UPDATE voice_posts SET views = (
      SELECT count(*) FROM post_watches WHERE kind = 'voice' AND post_id = voice_posts.id)`);

    db.run(`UPDATE notifications SET created_at = coalesce(
      (SELECT created_at FROM comments WHERE id = comment_id),
      (SELECT created_at FROM post_marks AS marks
       WHERE marks.post_id = notifications.post_id AND account_id = actor_id AND mark = 'like'),
      CASE WHEN target = 'story' THEN created_at ELSE created_at - 4 * 86400 END)`);
    db.run('UPDATE notifications SET read = 1 WHERE created_at < unixepoch() - 6 * 3600');
  });
}

/** All chats were written in one moment. Each ends hours before the next one, with minutes between its lines. */
function spreadChats({ db }: App): void {
  const after = (what: string, which: string) => `(SELECT count(${what}) FROM messages AS later
    WHERE later.rowid > messages.rowid AND later.chat_id ${which} messages.chat_id)`;
  const chats = after('DISTINCT chat_id', '<>');
  const ended = `1800 * (1 + 5 * ${chats} * ${chats})`;
  db.write(() => {
    db.run(`UPDATE messages SET created_at = unixepoch() - ${ended} - 240 * ${after('*', '=')}`);
    // Everybody joined before their group's first message.
    db.run(`UPDATE group_members SET cleared_before = (
      SELECT min(created_at) - 1 FROM messages WHERE chat_id = group_id)`);
    // Whoever answers has read what came before.
    for (const [table, chat] of [
      ['thread_sides', 'thread_id'],
      ['group_members', 'group_id'],
    ]) {
      db.run(`UPDATE ${table} SET read_at = coalesce((
        SELECT max(created_at) FROM messages
        WHERE chat_id = ${chat} AND sender_id = user_id AND kind = 'text'), 0)`);
    }
  });
}
