import type { DmChat } from '#/contract/chat';
import type { AutoReplyRule } from '#/contract/services';
import { social } from '#/social';

const RULES_MS = 60_000;

/** What one account has loaded and answered. Whatever was written before the app started stays unanswered. */
interface Desk {
  rules: AutoReplyRule[];
  loadedAt: number;
  /** By chat: the time of the newest message that was looked at. */
  lookedAt: Map<string, number>;
  running: boolean;
}

const startedAt = Date.now() / 1000;
const desks = new Map<string, Desk>();

/** Sends the assistant's answers to messages that hold one of the user's triggers. One run at a time for each account. */
export async function runAutoReplies(token: string, userId: string): Promise<void> {
  const desk = deskOf(userId);
  if (desk.running) return;
  desk.running = true;
  try {
    if (Date.now() - desk.loadedAt > RULES_MS) {
      desk.rules = (await social.pemmoAutoReplies(token)).rules ?? [];
      desk.loadedAt = Date.now();
    }
    if (desk.rules.length === 0) return;
    const { chats } = await social.dmList(token);
    for (const chat of chats) await answer(token, desk, chat);
  } finally {
    desk.running = false;
  }
}

async function answer(token: string, desk: Desk, chat: DmChat): Promise<void> {
  const { thread_id, user, last, last_at } = chat;
  if (last?.kind !== 'text' || last.from !== 'them' || chat.last_auto) return;
  if (last_at < startedAt || last_at <= (desk.lookedAt.get(thread_id) ?? 0)) return;
  desk.lookedAt.set(thread_id, last_at);

  const text = (chat.last_text ?? '').toLowerCase();
  const rule = desk.rules.find(({ trigger }) => text.includes(trigger));
  if (!rule) return;
  const fired = await social.pemmoAutoReplyFire(token, rule.trigger, user.user_id).catch(() => null);
  if (!fired?.ok || !fired.reply) return;
  await social
    .dmSend(token, { thread_id, kind: 'text', text: fired.reply, auto: true })
    .catch(() => undefined);
}

function deskOf(userId: string): Desk {
  const desk = desks.get(userId) ?? { rules: [], loadedAt: 0, lookedAt: new Map(), running: false };
  desks.set(userId, desk);
  return desk;
}
