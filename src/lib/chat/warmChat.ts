import { askedNow } from '../asked';
import { isWithin } from '../isWithin';
import type { Peer } from './convo';
import { groupThreadKey, putThreadCache, threadKey } from './threadCache';
import { social } from '#/social';

const APART_MS = 1200;
const GROUP_MESSAGES = 40;

const warmedAt = new Map<string, number>();

/** Brings the stored copy of a chat up to date, for the moment that it is opened. */
export async function warmChatNow(
  token: string,
  ...[kind, which]: ['dm', Peer] | ['group', string]
): Promise<void> {
  const name = `${kind}|${kind === 'dm' ? which.user_id : which}`;
  if (!token || !which || isWithin(APART_MS, warmedAt.get(name))) return;
  warmedAt.set(name, Date.now());
  const asked = askedNow();
  try {
    if (kind === 'dm') {
      const { theme, font, messages } = await social.dmPeek(token, which);
      const look = { theme: theme || 'default', font: font || 'default' };
      putThreadCache(threadKey(token, which.user_id), { ...look, msgs: messages }, asked);
    } else {
      const { group, members, messages } = await social.groupOpen(token, which, 0, GROUP_MESSAGES, true);
      const page = { group, members, msgs: messages.slice(-GROUP_MESSAGES) };
      putThreadCache(groupThreadKey(token, which), page, asked);
    }
  } catch {
    // The stored copy stays as it was.
  }
}
