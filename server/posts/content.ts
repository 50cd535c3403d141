import { contentIn } from '../content';
import type { Core } from '../core';
import { forgetPosts } from './forget';
import { takeBackMarks } from './marks';
import { postHidden, postRemoved } from './stats';
import { maySeePost, type VoicePostRow } from './view';

/** So that voice posts can be reported, taken down and deleted with their author's account. */
export function addContent(core: Core): void {
  forgetPosts(core, 'voice');
  const posts = contentIn<VoicePostRow>(core.db, {
    kind: 'voice',
    table: 'voice_posts',
    shown: "ready_at <= unixepoch('subsec')",
    tell: ({ caption, topic, auto_caption, media_id, duration_s }) => ({
      caption,
      text: topic,
      transcript: auto_caption,
      media_id,
      media_kind: 'audio',
      duration_s,
    }),
    canSee: (viewer, row) => maySeePost(core, viewer, row),
    remove: (row) => removePost(core, row),
    hide: ({ id, author_id }, isHidden) => postHidden(core, 'voice', id, author_id, isHidden),
  });
  core.content.add({
    ...posts,
    removeAllOf(author) {
      posts.removeAllOf(author);
      takeBackMarks(core, author);
    },
  });
}

/** With its recording and all that people did with it. */
export function removePost(core: Core, { id, author_id, media_id }: VoicePostRow): void {
  postRemoved(core, 'voice', id, author_id);
  core.db.run('DELETE FROM voice_posts WHERE id = ?', id);
  core.leftovers.remove('voice', id);
  if (media_id !== null) core.media.remove([media_id]);
}
