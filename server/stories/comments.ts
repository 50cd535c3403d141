import type { PostComment } from '#/contract/comments';
import type { UserSummary } from '#/contract/user';
import * as check from '../check';
import { newestComments, readWords } from '../comments/table';
import type { Core } from '../core';
import { newId, now } from '../ids';
import { KIVO } from '../people/people';
import { servedTo } from '../posts/stats';
import { refuse } from '../refusal';
import { refuseTakenBack } from '../takenBack';
import { commentRow, removeComment, type StoryCommentRow } from './content';
import { storyRow, type StoryRow } from './view';

/** `seen` finds the story that a caller may see. */
export function serveComments(core: Core, seen: (me: string, value: unknown) => StoryRow): void {
  const { route, readRoute, db, people, emit } = core;

  readRoute('/stories/comments', ({ me, body }) => {
    const story = seen(me.id, body.story_id);
    const rows = newestComments<StoryCommentRow>(core, 'story_comments', 'story_id = :story', {
      story: story.id,
      me: me.id,
    });
    const authors = people.summariesById(rows.map((row) => row.author_id));
    for (const id of authors.keys()) servedTo(core, 'person', id, me.id);
    return {
      comments: rows.map((row) => toComment(me.id, row, story, authors.get(row.author_id) ?? KIVO)),
    };
  });

  route(
    '/stories/comment',
    ({ me, body }) => {
      const story = seen(me.id, body.story_id);
      const client_id = check.optionalId(body.client_id, 'The id of the comment');
      refuseTakenBack(core, me.id, client_id);
      const known = db.get<StoryCommentRow>(
        'SELECT * FROM story_comments WHERE author_id = ? AND client_id = ?',
        me.id,
        client_id,
      );
      if (known) return toComment(me.id, known, story, authorOf(known));
      const text = readWords(body.text);
      if (story.comments_off === 1) refuse(403, 'Comments are off');
      if (text === '') refuse(400, 'Write something first');
      const answered = body.parent_id ? answeredIn(me.id, story, body.parent_id) : null;
      const row: StoryCommentRow = {
        id: newId(),
        story_id: story.id,
        parent_id: answered && (answered.parent_id ?? answered.id),
        author_id: me.id,
        text,
        created_at: now(),
        client_id,
      };
      db.insert('story_comments', { ...row });
      people.notify({
        to: story.author_id,
        actor: me.id,
        kind: 'story_comment',
        target: 'story',
        post_id: story.id,
        comment_id: row.id,
        comment_text: text,
      });
      emit(story.author_id, { type: 'story_activity' });
      return toComment(me.id, row, story, authorOf(row));
    },
    { stopsInTimeout: true },
  );

  route('/stories/comment/delete', ({ me, body }) => {
    const row = commentRow(core, check.id(body.comment_id, 'The comment'));
    // A second try of the same call finds the work done.
    if (!row) return;
    const isTheirs = row.author_id === me.id || storyRow(core, row.story_id)?.author_id === me.id;
    if (!isTheirs) refuse(403, "You can't delete that comment");
    removeComment(core, row.id);
  });

  function authorOf({ author_id }: StoryCommentRow): UserSummary {
    return people.summariesById([author_id]).get(author_id) ?? KIVO;
  }

  function answeredIn(me: string, story: StoryRow, value: unknown): StoryCommentRow {
    const row = commentRow(core, check.id(value, 'The comment'));
    const isSeen = row?.story_id === story.id && !people.isBlocked(me, row.author_id);
    return isSeen ? row : refuse(404, "That comment isn't there any more");
  }

  function toComment(me: string, row: StoryCommentRow, story: StoryRow, author: UserSummary): PostComment {
    const mine = row.author_id === me;
    return {
      id: row.id,
      parent_id: row.parent_id,
      text: row.text,
      created_at: row.created_at,
      author,
      mine,
      can_delete: mine || story.author_id === me,
      likes: 0,
      liked: false,
      duration_s: 0,
      ...(mine && row.client_id !== null && { client_id: row.client_id }),
    };
  }
}
