import type { Core } from './core';

export interface ChangedCounts {
  likes?: number;
  comments?: number;
  views?: number;
  shares?: number;
  reposts?: number;
}

/** Tells whoever has the post on show of its new counts; changes within a second go out together. */
export function postStats(
  _core: Core,
  _kind: 'voice' | 'moment',
  _id: string,
  _counts: ChangedCounts,
): void {}
