import type { DmFlags } from '#/contract/dm';
import { emitChatLook } from '#/lib/chat/chatLookBus';
import type { Peer } from '#/lib/chat/convo';
import { chatList } from '#/lib/chat/list/chatList';
import { getThreadCache, threadKey } from '#/lib/chat/threadCache';
import { createQueue } from '#/lib/queue';
import { createStore, type Readable } from '#/lib/store';
import { social } from '#/social';

export interface ChatDress {
  theme: string;
  font: string;
}
/** null for what stays as it is. */
export type DressChange = { [part in keyof ChatDress]: ChatDress[part] | null };

/** The chat with the person of a profile, as far as the profile's menu changes it. */
export interface ChatWith extends Readable<ChatDress> {
  /** Learns how the chat looks. */
  look(): Promise<void>;
  /** Shows it at once, also in the chat; fails with what the server refused taken back. */
  dress(change: DressChange): Promise<void>;
  mute(flags: Pick<DmFlags, 'muted_msgs' | 'muted_calls'>): Promise<void>;
}

export function createChatWith(token: string, person: Peer): ChatWith {
  /** As the server has it; until it has told, as the chat was shown last. */
  let saved = lastShown();
  /** What was chosen here and isn't saved yet, the latest last. */
  let chosen: Partial<ChatDress>[] = [];
  const shown = createStore<ChatDress>(saved);
  let thread: string | null = null;
  /** One request at a time: a slow one must not win over the next choice. */
  const inTurn = createQueue();
  const worn = () => chosen.reduce<ChatDress>((dress, each) => ({ ...dress, ...each }), saved);

  function lastShown(): ChatDress {
    const chat = getThreadCache(threadKey(token, person.user_id));
    return { theme: chat?.theme || 'default', font: chat?.font || 'default' };
  }

  /** Shows the look here, and tells an open chat what is being changed. */
  function wear({ theme, font }: DressChange): void {
    const dress = worn();
    shown.set(dress);
    emitChatLook(person.user_id, theme && dress.theme, font && dress.font);
  }

  /** Looking marks nothing read; only a chat that doesn't exist yet is opened. */
  async function ensureThread(): Promise<string> {
    if (thread) return thread;
    const found = await social.dmPeek(token, person, 1);
    const page = found.thread_id ? found : await social.dmOpen(token, person);
    if (!page.thread_id) throw new Error("This chat can't be opened");
    thread = page.thread_id;
    saved = { theme: page.theme || 'default', font: page.font || 'default' };
    shown.set(worn());
    return thread;
  }

  return {
    get: shown.get,
    subscribe: shown.subscribe,
    async look() {
      await inTurn(ensureThread);
    },
    async dress(change) {
      const { theme, font } = change;
      if (!thread) saved = lastShown();
      const mine = { ...(theme && { theme }), ...(font && { font }) };
      chosen = [...chosen, mine];
      wear(change);
      try {
        await inTurn(async () => {
          const id = await ensureThread();
          if (theme) {
            await social.dmSetTheme(token, id, theme);
            saved = { ...saved, theme };
          }
          if (font) {
            await social.dmSetFont(token, id, font);
            saved = { ...saved, font };
          }
        });
      } finally {
        chosen = chosen.filter((each) => each !== mine);
        wear(change);
      }
    },
    async mute(flags) {
      const id = await inTurn(ensureThread);
      await chatList(token).change(id, flags, () => inTurn(() => social.dmFlag(token, id, flags)));
    },
  };
}
