import type { Core } from '../core';

/** A post was sent to somebody in a chat. */
export function countShareByMessage(_core: Core, _kind: 'voice' | 'moment', _id: string): void {}
