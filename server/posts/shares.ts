import type { Core } from '../core';
import { addAct, countShares } from './marks';
import { postStats, type PostKind } from './stats';

/** A post was sent to somebody in a chat. */
export function countShareByMessage(core: Core, kind: PostKind, id: string, by: string | null = null): void {
  addAct(core, kind, id, 'share_dm', by);
  postStats(core, kind, id, { shares: countShares(core, kind, id) });
}

/** A post was sent to another app. */
export function countShareOutside(core: Core, kind: PostKind, id: string, by: string): void {
  addAct(core, kind, id, 'share_external', by);
  postStats(core, kind, id, { shares: countShares(core, kind, id) });
}
