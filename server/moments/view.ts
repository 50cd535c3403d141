import type { MomentPost } from '#/contract/moments';
import type { Core } from '../core';

/** The Moment as this viewer gets it; null when it is gone or not for their eyes. */
export function momentRecord(_core: Core, _viewer: string, _id: string): MomentPost | null {
  return null;
}

export function momentAuthor(_core: Core, _id: string): string | null {
  return null;
}
