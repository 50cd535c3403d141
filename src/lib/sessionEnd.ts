import { accountTag } from './accountTag';

/** By their tags. For good: whoever signs in again has another token. */
const over = new Set<string>();

/** Comes before all else that the end of a session brings. */
export const endSession = (token: string) => void over.add(accountTag(token));

/** Whether a session, given by its token or tag, is over: no late answer or page may leave anything of it here. */
export const isOver = (token: string) => over.has(accountTag(token));
