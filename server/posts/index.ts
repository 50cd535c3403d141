import type { VoicePostRecord } from '#/contract/voice';
import * as check from '../check';
import type { Core, Family } from '../core';
import { newId, now } from '../ids';
import { pageOf, pageSize, readPlace, rowsFor, type PageRow } from '../paging';
import { refuse } from '../refusal';
import type { SignedIn } from '../route';
import { refuseTakenBack } from '../takenBack';
import { guarded } from '../timers';
import { addContent, removePost } from './content';
import { serveListening } from './listening';
import { countMarks, setMark, tellMark, type Mark } from './marks';
import { caption, keepGenres, processingOf, processingTime } from './processing';
import { POST_STEPS } from './schema';
import { countShareOutside } from './shares';
import { postStats } from './stats';
import { learnFrom, LESSONS } from './taste';
import { VISIBLE_POSTS, voicePostRecord, voicePostRecords, voicePostRow, type VoicePostRow } from './view';

const CAPTION_MOST = 300;
/** Up to 30 hashtags, whose length the app leaves open. */
const TOPICS_MOST = 10_000;
const LONGEST_SECONDS = 30 * 60 + 5;
const GONE = "That post isn't there any more";

export const voice: Family = {
  steps: POST_STEPS,
  routes(core) {
    publishing(core);
    lists(core);
    marks(core);
    serveListening(core);
    addContent(core);
  },
};

function publishing(core: Core): void {
  const { route, db, media } = core;
  const stop = new AbortController();
  core.onStop(() => stop.abort());
  // Recordings that were being worked on when the server stopped.
  for (const post of db.all<VoicePostRow>('SELECT * FROM voice_posts WHERE ready_at IS NULL')) {
    guarded(() => caption(core, post, stop.signal));
  }

  route(
    '/posts/create',
    ({ me, body }) => {
      const words = {
        caption: check.paragraphs(body.caption, 'The caption', { most: CAPTION_MOST }),
        topic: (check.optionalText(body.topic, 'The topics', { most: TOPICS_MOST }) ?? '').trim(),
      };
      const audio = check.optionalId(body.audio_ref, 'The recording');
      if (audio === null && !words.caption && !words.topic) refuse(400, 'Record something first');
      const duration = check.optionalNumber(body.duration_s, 'The length', {
        least: 0,
        most: LONGEST_SECONDS,
      });
      const clientId = check.optionalId(body.client_id, 'The id of the post');
      refuseTakenBack(core, me.id, clientId);
      const known = clientId && postSentBefore(me.id, clientId);
      if (known) {
        db.run(
          'UPDATE voice_posts SET caption = ?, topic = ? WHERE id = ?',
          words.caption,
          words.topic,
          known,
        );
        keepGenres(core, known);
        return recordFor(core, me.id, known);
      }
      const created_at = now();
      const post = {
        id: newId(),
        author_id: me.id,
        client_id: clientId,
        ...words,
        created_at,
        media_id: audio === null ? null : media.own(me.id, audio, 'audio').id,
        duration_s: audio === null ? 0 : (duration ?? 0),
      };
      const isHeard = post.media_id !== null && core.settings.captions !== null;
      const wait = post.media_id === null ? 0 : processingTime(core, post.duration_s);
      db.insert('voice_posts', { ...post, ready_at: isHeard ? null : created_at + wait });
      keepGenres(core, post.id);
      if (isHeard) {
        const row = voicePostRow(core, post.id)!;
        db.afterCommit(() => guarded(() => caption(core, row, stop.signal)));
      }
      return recordFor(core, me.id, post.id);
    },
    { stopsInTimeout: true },
  );

  const postSentBefore = (author: string, clientId: string) =>
    db.get<{ id: string }>(
      'SELECT id FROM voice_posts WHERE author_id = ? AND client_id = ?',
      author,
      clientId,
    )?.id;

  route('/posts/get', ({ me, body }) => {
    const id = check.id(body.post_id, 'The post');
    const record = recordFor(core, me.id, id);
    const processing = processingOf(core, voicePostRow(core, id)!);
    return processing ? { ...record, processing } : record;
  });

  route('/posts/delete', ({ me, body }) => {
    const post = voicePostRow(core, check.id(body.post_id, 'The post'));
    // A second try of the same call finds the work done.
    if (!post) return;
    if (post.author_id !== me.id) refuse(403, 'You can only delete your own posts');
    removePost(core, post);
  });
}

function lists(core: Core): void {
  const { readRoute, db, people } = core;

  readRoute('/posts/user', ({ me, body }) => {
    const author = people.reachOr(me, body).id;
    if (!people.canSee(me.id, author)) return { posts: [], private: true };
    const place = placeIn(body.before, 'SELECT created_at AS time FROM voice_posts WHERE id = ?');
    const size = pageSize(body.limit);
    const rows = db.all<PageRow>(
      `SELECT posts.id, posts.created_at AS time FROM ${VISIBLE_POSTS}
       WHERE posts.author_id = :author AND posts.created_at < :place
       ORDER BY posts.created_at DESC LIMIT ${rowsFor(size)}`,
      { me: me.id, now: now(), author, place },
    );
    return { ...answer(me.id, rows, size), private: false };
  });

  readRoute('/posts/reposts', ({ me, body }) => {
    const owner = people.reachOr(me, body).id;
    return people.canSee(me.id, owner) ? marked(me.id, owner, 'repost', body) : { posts: [] };
  });

  readRoute('/posts/saved', ({ me, body }) => marked(me.id, me.id, 'save', body));

  /** What somebody saved or reposted, the newest mark first. */
  function marked(me: string, owner: string, mark: Mark, body: { before?: unknown; limit?: unknown }) {
    const of = "kind = 'voice' AND post_id = ? AND mark = ? AND account_id = ?";
    const place = placeIn(body.before, `SELECT created_at AS time FROM post_marks WHERE ${of}`, mark, owner);
    const size = pageSize(body.limit);
    const rows = db.all<PageRow>(
      `SELECT posts.id, marks.created_at AS time FROM post_marks AS marks CROSS JOIN ${VISIBLE_POSTS}
       WHERE marks.account_id = :owner AND marks.kind = 'voice' AND marks.mark = :mark AND posts.id = marks.post_id
         AND marks.created_at < :place
       ORDER BY marks.created_at DESC LIMIT ${rowsFor(size)}`,
      { me, now: now(), owner, mark, place },
    );
    return answer(me, rows, size);
  }

  function answer(me: string, rows: PageRow[], size: number) {
    const { page, next } = pageOf(rows, size);
    const ids = page.map(({ id }) => id);
    return { posts: voicePostRecords(core, me, ids), next_before: next };
  }

  /** Other apps name the last post that they have read; `time` finds when it came there. */
  function placeIn(value: unknown, time: string, ...more: string[]): number {
    if (typeof value !== 'string' || /^[\d.]*$/.test(value)) return readPlace(value);
    return (
      db.get<{ time: number }>(time, check.id(value, 'The place in the list'), ...more)?.time ??
      readPlace(null)
    );
  }
}

function marks(core: Core): void {
  const { route, people } = core;

  /** Sets a mark on a post that the caller may see. */
  function mark(
    { me: { id: me }, page, body }: Pick<SignedIn<'/like'>, 'me' | 'page' | 'body'>,
    name: 'like' | 'save' | 'repost',
  ) {
    const id = check.id(body.post_id, 'The post');
    const { author } = recordFor(core, me, id);
    const on = check.flag(body.on, 'The choice');
    const changed = setMark(core, 'voice', id, me, name, on);
    if (changed) tellMark(core, id, me, name, on, page);
    if (changed && on) learnFrom(core, me, id, LESSONS[name]);
    return { id, on, author: author.user_id, changed };
  }

  route(
    '/like',
    (call) => {
      const { id, on, author, changed } = mark(call, 'like');
      const likes = countMarks(core, 'voice', id, 'like');
      if (changed) {
        const notice = { to: author, actor: call.me.id, kind: 'like', target: 'voice', post_id: id } as const;
        if (on) people.notify(notice);
        else people.unnotify(notice);
        postStats(core, 'voice', id, { likes });
      }
      return { likes };
    },
    { stopsInTimeout: true },
  );

  route('/posts/save', (call) => void mark(call, 'save'));

  route(
    '/posts/repost',
    (call) => {
      const { id, changed } = mark(call, 'repost');
      const reposts = countMarks(core, 'voice', id, 'repost');
      if (changed) postStats(core, 'voice', id, { reposts });
      return { reposts };
    },
    { stopsInTimeout: true },
  );

  route('/posts/feedback', ({ me, body }) => {
    const id = check.id(body.post_id, 'The post');
    recordFor(core, me.id, id);
    const interested = check.flag(body.interested, 'Your interest');
    const [chosen, other] = interested
      ? (['interested', 'not_interested'] as const)
      : (['not_interested', 'interested'] as const);
    setMark(core, 'voice', id, me.id, other, false);
    if (setMark(core, 'voice', id, me.id, chosen, true)) learnFrom(core, me.id, id, LESSONS[chosen]);
  });

  route('/posts/share', ({ me, body }) => {
    const id = check.id(body.post_id, 'The post');
    recordFor(core, me.id, id);
    countShareOutside(core, 'voice', id, me.id);
  });
}

function recordFor(core: Core, viewer: string, id: string): VoicePostRecord {
  return voicePostRecord(core, viewer, id) ?? refuse(404, GONE);
}
