import { contentItem, type ContentItem } from '../content';
import type { Core } from '../core';
import { mediaKindOf, messageById, removeSomeMessages, unsend } from './acts';
import { createThreads, type Side } from './direct/threads';
import { createGroupState } from './groups/state';
import { metaOf, type MessageRow } from './messages';

/** So that messages of direct chats and groups can be reported, and go with the account of who wrote them. */
export function addChatContent(core: Core): void {
  const { db, content, emit, leftovers } = core;
  leftovers.add('chat', (id) => removeSomeMessages(core, id));

  content.add({
    kind: 'chat',
    find(id) {
      const row = messageById(db, id);
      return row ? toItem(core, row) : null;
    },
    /** Also what was taken back: somebody may be about to report it. */
    canSee(viewer, id) {
      const row = messageById(db, id);
      if (!row) return false;
      const sql = `SELECT 1 FROM thread_sides WHERE thread_id = :chat AND user_id = :viewer
        UNION ALL SELECT 1 FROM group_members WHERE group_id = :chat AND user_id = :viewer`;
      return db.get(sql, { chat: row.chat_id, viewer }) !== undefined;
    },
    remove(id) {
      const row = messageById(db, id);
      if (!row || row.unsent === 1) return;
      unsend(core, row);
      const sides = 'SELECT * FROM thread_sides WHERE thread_id = ? AND user_id = ?';
      const side = db.get<Side>(sides, row.chat_id, row.sender_id);
      if (side) createThreads(core).tellChange(side, null);
      else createGroupState(core).tell(row.chat_id);
    },
    // Nobody looks through what people write to each other; a report brings its one message.
    ofAuthor: () => [],
    countOf: () => 0,
    removeAllOf(author) {
      const groups = createGroupState(core);
      for (const group of groups.idsOf(author)) groups.leave(group, author);
      // An account's uploads go with it, also where somebody else made one a group's picture.
      db.run(
        'UPDATE groups SET avatar_ref = NULL WHERE avatar_ref IN (SELECT id FROM media WHERE owner_id = ?)',
        author,
      );
      // Else their peers' apps that were away would still read the messages in the events.
      db.run(
        `DELETE FROM events WHERE account_id IN (SELECT peer_id FROM thread_sides WHERE user_id = :author)
           AND json_extract(body, '$.from') = :author AND json_extract(body, '$.message') IS NOT NULL`,
        { author },
      );
      const threads = db.all<{ id: string; peer: string }>(
        'SELECT thread_id AS id, peer_id AS peer FROM thread_sides WHERE user_id = ?',
        author,
      );
      for (const { id, peer } of threads) {
        db.run('DELETE FROM threads WHERE id = ?', id);
        leftovers.remove('chat', id);
        if (peer !== author)
          emit(peer, { type: 'dm', thread_id: id, from: author, sender: { username: '' } });
      }
    },
  });
}

function toItem(core: Core, row: MessageRow): ContentItem {
  const { id, sender_id: author_id, text, media_id, duration_s, kind, unsent } = row;
  const media_kind = mediaKindOf(kind);
  const { mk, mp, mime } = metaOf(row) ?? {};
  const secret =
    typeof mk === 'string' && typeof mp === 'string' ? { mk, mp, mime: String(mime ?? '') } : null;
  const media = {
    ...{ media_id, duration_s },
    ...(media_kind && { media_kind }),
    ...(secret && { media_secret: secret }),
  };
  const said = { exists: unsent === 0, text, ...media, ...sharedIn(core, row) };
  return contentItem('chat', { id, author_id }, said);
}

/** A message may bring nothing but somebody's post: a report has to show that, and whose it is. */
function sharedIn({ content, people }: Core, { kind, text, shared_id }: MessageRow): Partial<ContentItem> {
  // A story is answered, not shared.
  const isPost = shared_id !== null && kind !== 'story';
  const post = isPost ? content.of(kind === 'moment' ? kind : 'voice')?.find(shared_id) : null;
  if (!post) return {};
  const { media_id, media_kind, poster_id, duration_s } = post;
  const whose = `Shared a post by @${people.summary(post.author_id).username}`;
  const words = [text, whose, post.caption, post.text].filter(Boolean).join('\n');
  return { text: words, media_id, media_kind, poster_id, duration_s };
}
