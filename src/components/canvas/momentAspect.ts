import { useEffect, useState } from 'react';
import type { MomentPost } from '#/contract/moments';
import { mediaUrl } from '#/media';
import { pictureSize } from '#/platform/picture';

/** What decides the shape of a Moment's box. */
export interface ShapedPost extends Pick<MomentPost, 'id' | 'media_kind' | 'media_id'> {
  /** Width / height. */
  aspect?: number | null;
  poster_id?: string | null;
}

/** How much media may be enlarged to fill its box; beyond it stands between bands. */
export const FILL_ZOOM = 1.25;

/** By Moment, as its picture was measured. Lists that show it again don't jump. */
const measured = new Map<string, number>();

export function clampAspect(aspect: number): number {
  return Math.max(0.5625, Math.min(2, aspect));
}

/** The media's true shape; null until it is known. */
export function knownAspect(post: Pick<ShapedPost, 'id' | 'aspect'> | null | undefined): number | null {
  return post ? post.aspect || measured.get(post.id) || null : null;
}

export function fitFor(
  box: number | null | undefined,
  media: number | null | undefined,
): 'cover' | 'contain' {
  if (!box || !media) return 'contain';
  return Math.max(box / media, media / box) <= FILL_ZOOM ? 'cover' : 'contain';
}

/** The shape of a Moment's box: square until its picture has been measured, if the server doesn't tell. */
export function useMomentAspect(post: ShapedPost): number {
  const { id, aspect, media_kind, media_id, poster_id } = post;
  const [held, setHeld] = useState(() => knownAspect(post));
  useEffect(() => {
    if (aspect || held) return;
    const picture = mediaUrl(media_kind === 'video' ? poster_id : media_id);
    if (!picture) return;
    let wanted = true;
    pictureSize(picture).then(
      ({ width, height }) => {
        if (!(width > 0 && height > 0)) return;
        measured.set(id, width / height);
        if (wanted) setHeld(width / height);
      },
      () => undefined,
    );
    return () => {
      wanted = false;
    };
  }, [id, aspect, media_kind, media_id, poster_id, held]);
  return clampAspect(aspect || held || 1);
}
