import * as check from '../check';
import { contentIn } from '../content';
import type { Core, Family } from '../core';
import { newId, now } from '../ids';
import { spoken, transcribe } from '../posts/captions';
import { postStats, type PostKind } from '../posts/stats';
import { refuse } from '../refusal';
import { refuseTakenBack } from '../takenBack';
import {
  COMMENT_STEPS,
  commentsOf,
  postAuthor,
  readWords,
  removeComment,
  toComment,
  type CommentRow,
} from './table';

const VOICE_SECONDS_MOST = 61;
const GONE = "That comment isn't there any more";

interface Notices {
  comment: 'comment' | 'visual_comment';
  reply: 'reply' | 'visual_reply';
}

export const comments: Family = {
  steps: COMMENT_STEPS,
  routes(core) {
    commentCalls(core, 'voice', '/posts', { comment: 'comment', reply: 'reply' });
    commentCalls(core, 'moment', '/visual', { comment: 'visual_comment', reply: 'visual_reply' });
    addContent(core, 'voice');
    addContent(core, 'moment');
  },
};

/** The same five calls under a voice post and under a Moment. */
function commentCalls(core: Core, kind: PostKind, prefix: '/posts' | '/visual', notices: Notices): void {
  const { route, readRoute, slowRoute, db, people, media, content } = core;

  readRoute(`${prefix}/comments`, ({ me, body }) => ({
    comments: commentsOf(core, me.id, kind, seenPost(me.id, body.post_id).id),
  }));

  route(
    `${prefix}/comment`,
    ({ me, body }) => {
      const post = seenPost(me.id, body.post_id);
      const client_id = check.optionalId(body.client_id, 'The id of the comment');
      refuseTakenBack(core, me.id, client_id);
      const known = db.get<CommentRow>(
        'SELECT * FROM comments WHERE author_id = ? AND client_id = ?',
        me.id,
        client_id,
      );
      if (known) return toComment(core, me.id, known);
      const text = readWords(body.text);
      const audio = check.optionalId(body.audio_ref, 'The recording');
      if (text === '' && audio === null) refuse(400, 'Write something first');
      const answered = body.parent_id ? answeredIn(me.id, post.id, body.parent_id) : null;
      const length = check.optionalNumber(body.duration_s, 'The length', {
        least: 0,
        most: VOICE_SECONDS_MOST,
      });
      const row: CommentRow = {
        id: newId(),
        kind,
        post_id: post.id,
        author_id: me.id,
        text,
        created_at: now(),
        parent_id: answered && (answered.parent_id ?? answered.id),
        media_id: audio && media.own(me.id, audio, 'audio').id,
        duration_s: audio === null ? 0 : (length ?? 0),
        auto_caption: null,
        auto_caption_lang: null,
        auto_caption_translated: null,
        client_id,
      };
      db.insert('comments', { ...row });

      const about = { actor: me.id, target: kind, post_id: post.id, comment_id: row.id };
      const notice = { ...about, comment_text: text || 'Voice comment' };
      // Whoever may no longer see the post hears nothing of it.
      if (answered && content.of(kind)?.canSee(answered.author_id, post.id))
        people.notify({ ...notice, to: answered.author_id, kind: notices.reply });
      if (answered?.author_id !== post.author_id) {
        people.notify({ ...notice, to: post.author_id, kind: notices.comment });
      }
      tellCount(core, kind, post.id);
      return toComment(core, me.id, row);
    },
    { stopsInTimeout: true },
  );

  route(
    `${prefix}/comment/like`,
    ({ me, body }) => {
      const { id } = seenComment(me.id, body.comment_id);
      const sql = check.flag(body.on, 'The like')
        ? 'INSERT OR IGNORE INTO comment_likes (comment_id, account_id) VALUES (?, ?)'
        : 'DELETE FROM comment_likes WHERE comment_id = ? AND account_id = ?';
      db.run(sql, id, me.id);
    },
    { stopsInTimeout: true },
  );

  route(`${prefix}/comment/delete`, ({ me, body }) => {
    const comment = commentOf(body.comment_id);
    // A second try of the same call finds the work done.
    if (!comment) return;
    if (comment.author_id !== me.id && postAuthor(core, comment) !== me.id) {
      refuse(403, "You can't delete that comment");
    }
    removeComment(core, comment.id);
    tellCount(core, kind, comment.post_id);
  });

  slowRoute(`${prefix}/comment/transcribe`, async ({ me, body }) => {
    const comment = seenComment(me.id, body.comment_id);
    if (comment.media_id === null) refuse(400, 'That comment has no recording');
    if (comment.auto_caption === null) {
      const heard = await transcribe(core, comment.media_id, me.id).catch((error: Error) => {
        console.error(`No transcript for comment ${comment.id}:`, error.message);
        return refuse(500, "Couldn't turn that into words — try again");
      });
      if (!heard) refuse(501, "Transcripts need a speech service, which this server doesn't have.");
      db.run(
        `UPDATE comments SET auto_caption = ?, auto_caption_lang = ?, auto_caption_translated = ? WHERE id = ?`,
        spoken(heard.words),
        heard.lang,
        heard.translated || null,
        comment.id,
      );
    }
    const { auto_caption, auto_caption_lang, auto_caption_translated } = toComment(
      core,
      me.id,
      commentOf(comment.id) ?? refuse(404, GONE),
    );
    return { auto_caption, auto_caption_lang, auto_caption_translated };
  });

  function seenPost(me: string, value: unknown) {
    const id = check.id(value, 'The post');
    const family = content.of(kind);
    const post = family?.canSee(me, id) ? family.find(id) : null;
    return post?.exists ? post : refuse(404, "That post isn't there any more");
  }

  function commentOf(value: unknown): CommentRow | undefined {
    const id = check.id(value, 'The comment');
    return db.get<CommentRow>('SELECT * FROM comments WHERE id = ? AND kind = ?', id, kind);
  }

  function seenComment(me: string, value: unknown): CommentRow {
    const comment = commentOf(value);
    const isSeen = comment && content.of(kind)?.canSee(me, comment.post_id);
    return isSeen && !people.isBlocked(me, comment.author_id) ? comment : refuse(404, GONE);
  }

  function answeredIn(me: string, post: string, value: unknown): CommentRow {
    const answered = seenComment(me, value);
    return answered.post_id === post ? answered : refuse(404, GONE);
  }
}

function tellCount(core: Core, kind: PostKind, post: string): void {
  postStats(core, kind, post, { comments: 0 });
}

function addContent(core: Core, of: PostKind): void {
  const { db, content } = core;
  const kind = of === 'voice' ? 'comment_voice' : 'comment_moment';
  content.add(
    contentIn<CommentRow>(db, {
      kind,
      table: 'comments',
      where: `kind = '${of}'`,
      tell: ({ text, auto_caption, media_id, duration_s }) => ({
        text,
        transcript: auto_caption ?? '',
        media_id,
        duration_s,
        ...(media_id !== null && { media_kind: 'audio' }),
      }),
      canSee: (viewer, { post_id }) => content.of(of)?.canSee(viewer, post_id) === true,
      remove(row) {
        removeComment(core, row.id);
        tellCount(core, of, row.post_id);
      },
      hide: (row) => tellCount(core, of, row.post_id),
    }),
  );
}
