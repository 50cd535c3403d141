import type { MomentEdit, ShareLayer } from '#/contract/overlays';
import { cutText } from '#/shared/cutText';
import type { Core } from '../core';
import { withoutCards } from '../layers';
import { momentRow } from '../moments/view';
import { KIVO } from '../people/people';
import { voicePostRow } from '../posts/view';

const CAPTION_MOST = 140;
const PLACE = ['x', 'y', 'scale', 'rotate'] as const;

/**
 * The card of a shared post as the post and its author are now: of what the story's author sent, only its place
 * counts. Of a post that the viewer may not see, it says whose it is and that it can't be had.
 */
export function cardFor(core: Core, viewer: string, sent: ShareLayer): ShareLayer {
  const { content, people } = core;
  const isMoment = sent.kind === 'moment';
  const family = content.of(isMoment ? 'moment' : 'voice');
  const author = family?.find(sent.post_id)?.author_id;
  const { user_id, username, name, avatar_kind, avatar_ref } =
    author === undefined ? KIVO : people.summary(author);
  const place = Object.fromEntries(
    PLACE.flatMap((key) => (sent[key] === undefined ? [] : [[key, sent[key]]])),
  );
  const shared = {
    ...place,
    type: 'share',
    post_id: sent.post_id,
    user_id,
    username,
    name,
    avatar_kind,
    avatar_ref,
  } as const;
  const isOpen = family?.canSee(viewer, sent.post_id) === true;

  if (isMoment) {
    const row = isOpen ? momentRow(core, sent.post_id) : undefined;
    return {
      ...shared,
      kind: 'moment',
      media_kind: row?.media_kind ?? 'image',
      media_id: row?.media_id ?? '',
      poster_id: row?.poster_id ?? null,
      aspect: row?.aspect ?? null,
      edit: row?.edit ? withoutCards(JSON.parse(row.edit) as MomentEdit) : null,
      caption: row ? cutText(row.caption, CAPTION_MOST) : 'This Moment is no longer available',
    };
  }
  const row = isOpen ? voicePostRow(core, sent.post_id) : undefined;
  const recording = row?.media_id ?? '';
  return {
    ...shared,
    kind: 'voice',
    media_id: recording,
    audio_id: recording,
    duration_s: row?.duration_s ?? 0,
    caption: row ? cutText(row.caption, CAPTION_MOST) : 'This post is no longer available',
  };
}

export const isOut = (card: ShareLayer) => card.media_id === '';
