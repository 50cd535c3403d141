import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Body, Path, Reply } from '#/contract';
import type { UploadReply } from '#/contract/media';
import type { CaptionWord } from '#/contract/voice';
import { captionTags } from '#/shared/captionTags';
import type { App } from '../app';
import { deleteAccount } from '../people/standing';
import { finishPost } from '../posts/processing';
import { passTheDays } from './days';
import {
  CHATS,
  COMMENTS,
  FOLLOWS,
  GROUP,
  HIGHLIGHTS,
  MOMENT_COMMENTS,
  MOMENTS,
  NOTES,
  PEOPLE,
  PLAYLISTS,
  STORIES,
  type Name,
} from './people';
import posts from './voicePosts.json';
import timings from './voiceTimings.json';

const FOLDER = join(__dirname, '.');
const HOURS_APART = 3;
const FILM_SECONDS = 5;
const PASSWORD_NAME = 'sample password';
const plainComment = { parent_id: null, audio_ref: null, duration_s: 0 };
const TYPES: Record<string, string> = { jpg: 'image/jpeg', mp4: 'video/mp4', m4a: 'audio/mp4' };

const addressOf = (username: string) => `${username}@kivo.example`;

/** How to sign in to the sample accounts; null in a database without them. */
export function sampleSignIn({ db, people }: App): { usernames: string[]; password: string } | null {
  const kept = db.get<{ value: Buffer }>('SELECT value FROM secrets WHERE name = ?', PASSWORD_NAME);
  const usernames = PEOPLE.map(({ username }) => username).filter((name) => people.byUsername(name));
  return kept && usernames.length > 0 ? { usernames, password: kept.value.toString() } : null;
}

/**
 * Whether nobody is here, or only what a server left that was stopped while it made the sample world. Once that is
 * complete its people count like all others, whatever they are called by now.
 */
export function isEmptyWorld(app: App): boolean {
  const addresses = JSON.stringify(PEOPLE.map(({ username }) => addressOf(username)));
  const isInhabited = app.db.get(
    `SELECT 1 FROM accounts WHERE email IS NULL OR email NOT IN (SELECT value FROM json_each(?))
      OR EXISTS (SELECT 1 FROM secrets WHERE name = ?) LIMIT 1`,
    addresses,
    PASSWORD_NAME,
  );
  return isInhabited === undefined;
}

/** Fills a new database with people who know each other, through the same calls that their phones would make. */
export async function createSampleWorld(app: App): Promise<void> {
  for (const { id } of app.db.all<{ id: string }>('SELECT id FROM accounts')) deleteAccount(app, id);
  app.db.run('DELETE FROM secrets WHERE name = ?', PASSWORD_NAME);
  // Read off a screen and typed on a phone: no two of these characters look alike.
  const password = randomBytes(6).toString('hex');
  const tokens = {} as Record<Name, string>;

  async function call<P extends Path>(by: Name | null, path: P, body: Body<P>): Promise<Reply<P>> {
    const payload = by ? { ...body, token: tokens[by] } : body;
    const reply = await app.fastify.inject({ method: 'POST', url: path, payload });
    if (reply.statusCode >= 300) throw new Error(`${path} for ${by}: ${reply.body}`);
    return reply.json<Reply<P>>();
  }
  async function upload(by: Name, file: string): Promise<string> {
    const headers = {
      'content-type': 'application/octet-stream',
      'x-auth-token': tokens[by],
      'x-media-type': TYPES[file.split('.').pop() ?? ''],
    };
    const payload = readFileSync(join(FOLDER, file));
    const reply = await app.fastify.inject({ method: 'POST', url: '/media/upload', headers, payload });
    if (reply.statusCode >= 300) throw new Error(`${file}: ${reply.body}`);
    return reply.json<UploadReply>().media_id;
  }

  let invite_code: string | undefined;
  const ids = {} as Record<Name, string>;
  for (const { username, name, face, born, bio, ...more } of PEOPLE) {
    const target = addressOf(username);
    await call(null, '/auth/register/start', { target });
    const code = /\b\d{6}\b/.exec(app.outbox.letters(target)[0]?.body ?? '')?.[0] ?? '';
    const { ticket } = await call(null, '/auth/register/verify', { target, code });
    const birth = { birth_year: born, birth_month: 5, birth_day: 14 };
    const account = { ticket, username, name, password, invite_code, ...birth };
    const { token, user } = await call(null, '/auth/register/complete', account);
    tokens[username] = token;
    ids[username] = user.user_id;
    const picture =
      'photo' in more
        ? { avatar_kind: 'photo' as const, avatar_ref: await upload(username, `pictures/${more.photo}`) }
        : { avatar_kind: 'builtin' as const, avatar_ref: face };
    await call(username, '/profile/update', { bio, ...picture });
    if ('isPrivate' in more) await call(username, '/account/privacy', { private: true });
    invite_code ??= (await call(username, '/rings', {})).code;
  }
  app.db.run('UPDATE accounts SET is_admin = 1 WHERE username = ?', PEOPLE[0].username);

  for (const [username, others] of Object.entries(FOLLOWS) as [Name, Name[]][]) {
    for (const other of others) {
      const { requested } = await call(username, '/follow', { username: other, on: true });
      if (requested) await call(other, '/follow/respond', { username, accept: true });
    }
  }
  // Noor's account is private: this request waits for an answer.
  await call('sam', '/follow', { username: 'noor', on: true });
  await call('maya', '/rings/equip', { ring: 'neon' });

  const voice = await publishVoices();
  await comment(voice);
  await showPictures();
  await talk();
  await collect(voice);
  await passTheDays(app, call, await upload('sam', 'pictures/report.jpg'));
  // Comes last: it marks the sample world as complete.
  app.db.insert('secrets', { name: PASSWORD_NAME, value: Buffer.from(password) });

  async function publishVoices(): Promise<Map<string, string>> {
    const published = new Map<string, string>();
    for (const [index, post] of (posts as SampleVoice[]).entries()) {
      const { by, caption } = post;
      const { seconds, words } = timingOf(post.id);
      const audio_ref = await upload(by, `voices/${post.id}.m4a`);
      const fields = { caption: withoutTags(caption), topic: captionTags(caption).join(' ') };
      const { id } = await call(by, '/posts/create', {
        ...fields,
        duration_s: Math.round(seconds),
        audio_ref,
      });
      const created_at = Date.now() / 1000 - (posts.length - index) * HOURS_APART * 3600;
      const said = {
        lang: post.lang ?? 'en',
        words,
        translated: post.translation ?? '',
        translated_words: spread(post.translation, seconds),
      };
      finishPost(app, id, said, created_at);
      const looks = [created_at, post.sensitive ? 100 : 0, id];
      app.db.run('UPDATE voice_posts SET created_at = ?, sensitivity = ? WHERE id = ?', ...looks);
      published.set(post.id, id);
    }
    return published;
  }

  async function showPictures(): Promise<void> {
    for (const [index, { by, file, caption }] of MOMENTS.entries()) {
      const media_ref = await upload(by, `pictures/${file}`);
      const media_kind: 'video' | 'image' = file.endsWith('.mp4') ? 'video' : 'image';
      const duration_s = media_kind === 'video' ? FILM_SECONDS : 0;
      const post = { caption, media_kind, media_ref, duration_s, tags: [], edit: null };
      const { id } = await call(by, '/visual/create', post);
      const created_at = Date.now() / 1000 - (MOMENTS.length - index) * HOURS_APART * 3600;
      app.db.run('UPDATE moments SET created_at = ? WHERE id = ?', created_at, id);
      for (const [, who, text] of MOMENT_COMMENTS.filter(([under]) => under === file)) {
        await call(who, '/visual/comment', { ...plainComment, post_id: id, text });
      }
    }
    for (const { by, file, caption } of STORIES) {
      const media_id = await upload(by, `pictures/${file}`);
      const kind = file.endsWith('.mp4') ? 'video' : 'image';
      await call(by, '/stories/create', { media_id, kind, caption, overlays: null, background: null });
    }
    for (const [by, name] of HIGHLIGHTS) {
      const story = (await call(by, '/stories/of_user', { username: by })).group?.items[0];
      if (story) await call(by, '/highlights/create', { name, story_id: story.id });
    }
  }

  async function talk(): Promise<void> {
    const plain = { meta: null, media_id: null, story_id: null, post_id: null, duration_s: 0 };
    for (const { between, look, lines } of CHATS) {
      for (const [by, text] of lines) {
        const username = between[0] === by ? between[1] : between[0];
        const message = { thread_id: null, username, kind: 'text', text, note_reply: false, reply_to: null };
        await call(by, '/dm/send', { ...plain, ...message, kind: 'text' });
      }
      if (!look) continue;
      const { thread_id } = await call(between[0], '/dm/open', { username: between[1], peek: true });
      await call(between[0], '/dm/theme', { thread_id: thread_id ?? '', ...look });
    }
    const user_ids = GROUP.members.map((name) => ids[name]);
    const { group } = await call(GROUP.by, '/groups/create', { name: GROUP.name, user_ids });
    for (const [by, text] of GROUP.lines) {
      await call(by, '/groups/send', { group_id: group.group_id, text, meta: null });
    }
    await call(GROUP.by, '/groups/look', { group_id: group.group_id, ...GROUP.look });
    for (const { by, text = '', voice, bg, font } of NOTES) {
      const media_id = voice === undefined ? null : await upload(by, `voices/${voice}.m4a`);
      const duration_s = voice === undefined ? 0 : Math.round(timingOf(voice).seconds);
      await call(by, '/notes/set', { kind: voice ? 'voice' : 'text', text, media_id, duration_s, bg, font });
    }
  }

  async function collect(published: Map<string, string>): Promise<void> {
    for (const [name, ...collected] of PLAYLISTS) {
      const { id } = await call('maya', '/playlists/create', { name, post_id: null });
      for (const post of collected) {
        await call('maya', '/playlists/add', { playlist_id: id, post_id: published.get(post) ?? '' });
      }
    }
  }

  async function comment(published: Map<string, string>): Promise<void> {
    for (const [post, comments] of Object.entries(COMMENTS)) {
      const post_id = published.get(post) ?? '';
      let above: string | null = null;
      for (const [by, text, isReply] of comments) {
        const words = { ...plainComment, post_id, text, parent_id: isReply ? above : null };
        const made: Reply<'/posts/comment'> = await call(by, '/posts/comment', words);
        if (!isReply) above = made.id;
      }
    }
  }
}

interface SampleVoice {
  id: string;
  by: Name;
  caption: string;
  say: string;
  lang?: string;
  translation?: string;
  sensitive?: boolean;
}

const withoutTags = (caption: string) => caption.replace(/\s*#\S+/g, '').trim();

/** A translation is read along with the original: its words share the time evenly by their length. */
function spread(text: string | undefined, seconds: number): CaptionWord[] {
  const words = text?.split(' ') ?? [];
  const letters = words.join('').length;
  let read = 0;
  return words.map((word) => {
    const start = (read / letters) * seconds;
    read += word.length;
    return { word, start, end: (read / letters) * seconds };
  });
}

const timingOf = (id: string) => (timings as Record<string, { seconds: number; words: CaptionWord[] }>)[id]!;
