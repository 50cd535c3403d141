import type { DmMessage } from '#/contract/chat';
import { nativeModule } from '#/platform/nativeModule';
import { isActivePushUser } from '../push/push';
import { createQueue } from '../queue';
import { emitIncomingDm } from './incomingBus';
import { cacheIncomingDm } from './threadCache';

interface InboxEntry {
  to: string;
  username?: string;
  message?: DmMessage;
  from: string;
  thread_id?: string;
}

type Decrypt = (message: DmMessage, from: string) => Promise<DmMessage | null>;

/** For a native module that keeps the pushes that come while the logic doesn't run. This project has none. */
const inbox = nativeModule<{ take(): string | null }>('KivoInbox');
const inTurn = createQueue();

/** Moves the messages that came while the app was closed into their chats. Never fails, never runs twice at once. */
export function drainNativeInbox(
  token: string | null | undefined,
  userId: string | null | undefined,
  decrypt: Decrypt,
): Promise<void> {
  return inTurn(() => (token && userId ? drain(token, userId, decrypt) : undefined));
}

async function drain(token: string, userId: string, decrypt: Decrypt): Promise<void> {
  for (const entry of takeEntries()) {
    if (entry?.to !== userId || !entry.message || !entry.username) continue;
    const { username, message, from, thread_id = null } = entry;
    const sender = { username };
    try {
      await cacheIncomingDm(token, { message, from }, decrypt);
      // The open chats may belong to another account by now.
      if (isActivePushUser(userId))
        emitIncomingDm({ type: 'dm', thread_id, from, kind: message.kind, sender, message });
    } catch (error) {
      console.warn('a stored message could not be taken over', error);
    }
  }
}

function takeEntries(): (InboxEntry | null)[] {
  try {
    const entries: unknown = JSON.parse(inbox?.take() || '[]');
    return Array.isArray(entries) ? (entries as InboxEntry[]) : [];
  } catch {
    return [];
  }
}
