import { accountTag } from './accountTag';

/** By their tags. For good: whoever signs in again has another token. */
const over = new Set<string>();

/** Comes before all else that the end of a session brings. */
export const endSession = (token: string) => void over.add(accountTag(token));

/** Whether a session, given by its token or tag, is over: no late answer or page may leave anything of it here. */
export const isOver = (token: string) => over.has(accountTag(token));

interface Left {
  give: (token: string) => void;
  hasFiles: boolean;
}

/** By user, in the order of leaving. In memory alone: on the disk it would wait for anybody. */
const heirs = new Map<string, Left[]>();

/**
 * A session of the `heir` is over, and they may still want something of it: `give` hands that to their next one.
 * `hasFiles`: some of it lies in the cache folder until then.
 */
export function leaveTo(heir: string, give: Left['give'], hasFiles = false): void {
  heirs.set(heir, [...(heirs.get(heir) ?? []), { give, hasFiles }]);
}

/** The user is signed in again. */
export function inherit(token: string, userId: string): void {
  const left = heirs.get(userId) ?? [];
  heirs.delete(userId);
  for (const { give } of left) give(token);
}

export const areFilesLeft = () => [...heirs.values()].flat().some(({ hasFiles }) => hasFiles);
