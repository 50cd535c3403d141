import type { DmChat } from '#/contract/chat';
import { social } from '#/social';
import { askedNow } from '../../asked';
import { isWithin } from '../../isWithin';
import { pause } from '../../pause';
import { getThreadCache, groupThreadKey, putThreadCache, threadKey } from '../threadCache';
import type { ChatLists } from './chatList';

const MOST_CHATS = 12;
const MOST_GROUPS = 8;
const ROWS = 40;
const APART_MS = 350;
const FRESH_MS = 60_000;
/** Chats with new messages are asked for again after this time. */
const HOT_MS = 15_000;

/** By chat: when it was last asked for, in ms. It outlives the passes, which each new list starts anew. */
const askedAt = new Map<string, number>();
/** By chat: its newest message when it was last asked for. One that can't be read is in no page. */
const askedFor = new Map<string, number>();

/**
 * Fetches the newest messages of the first chats, one after another, so that they open with them. `tellTheme` gets the
 * scenes that they will need. Answers the function that stops it.
 */
export function warmChats(
  token: string,
  { chats, groups }: Pick<ChatLists, 'chats' | 'groups'>,
  tellTheme?: (theme: string) => void,
): () => void {
  let wanted = true;
  void (async () => {
    // The list is on the screen first.
    await pause(APART_MS);
    if (!wanted) return;
    for (const chat of inOrder(token, chats.slice(0, MOST_CHATS))) {
      const key = threadKey(token, chat.user.user_id);
      if (!isDue(key, chat)) continue;
      askedFor.set(key, lastOf(chat));
      await ask(key, async () => {
        const { theme, font, messages } = await social.dmPeek(token, chat.user, ROWS);
        tellTheme?.(theme || 'default');
        return { theme: theme || 'default', font: font || 'default', msgs: messages };
      });
      if (!wanted) return;
    }
    for (const { group_id } of groups.slice(0, MOST_GROUPS)) {
      const key = groupThreadKey(token, group_id);
      if (wasAsked(key, FRESH_MS) || isFresh(key)) continue;
      await ask(key, async () => {
        const { group, members, messages } = await social.groupOpen(token, group_id, 0, ROWS, true);
        return { group, members, msgs: messages.slice(-ROWS) };
      });
      if (!wanted) return;
    }
  })();
  return () => {
    wanted = false;
  };
}

async function ask(key: string, load: () => Promise<Parameters<typeof putThreadCache>[1]>): Promise<void> {
  askedAt.set(key, Date.now());
  const asked = askedNow();
  try {
    putThreadCache(key, await load(), asked);
  } catch {
    // The chat itself will load them.
  }
  await pause(APART_MS);
}

/** Chats with something new come first. */
function inOrder(token: string, chats: DmChat[]): DmChat[] {
  const wants = (chat: DmChat) => chat.unread > 0 || isBehind(threadKey(token, chat.user.user_id), chat);
  return [...chats].sort((one, other) => Number(wants(other)) - Number(wants(one)));
}

function isDue(key: string, chat: DmChat): boolean {
  if (chat.unread > 0 && !chat.muted_msgs) return !wasAsked(key, HOT_MS);
  const behind = isBehind(key, chat);
  return (behind || !isFresh(key)) && (behind || !wasAsked(key, FRESH_MS));
}

/** Whether something was written after the phone looked last, by the server's times: the phone's may differ. */
function isBehind(key: string, chat: DmChat): boolean {
  const known = Math.max(getThreadCache(key)?.newest ?? 0, askedFor.get(key) ?? 0);
  return lastOf(chat) > known;
}

const lastOf = ({ last }: DmChat) => last?.created_at ?? 0;

function isFresh(key: string): boolean {
  return isWithin(FRESH_MS, getThreadCache(key)?.at);
}

function wasAsked(key: string, ms: number): boolean {
  return isWithin(ms, askedAt.get(key));
}
