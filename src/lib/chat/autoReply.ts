import type { DmChat } from '#/contract/chat';
import type { AutoReplyRule } from '#/contract/services';
import { social } from '#/social';
import { isWithin } from '../isWithin';
import { chatList } from './list/chatList';
import { createLoads, type Loads } from './loads';

const RULES_MS = 60_000;

/** What one account has loaded and answered. Times of messages are the server's: a phone's clock may be wrong. */
interface Desk {
  token: string;
  rules: AutoReplyRule[];
  loadedAt: number;
  /** The first message that arrived in this run: whatever is older stays unanswered. */
  since: number;
  /** By chat: the newest message that was looked at. */
  lookedAt: Map<string, number>;
  looks: Loads<void>;
}

const desks = new Map<string, Desk>();

/** A message was sent at this time: the assistant answers it when it holds one of the user's triggers. */
export function answerMessages(token: string, userId: string, sentAt: number): Promise<void> {
  const desk = desks.get(userId) ?? newDesk(sentAt);
  desks.set(userId, desk);
  desk.token = token;
  return desk.looks.ask();
}

function newDesk(since: number): Desk {
  const looks = createLoads<void>(() => look(desk), 0);
  const desk: Desk = { token: '', rules: [], loadedAt: 0, since, lookedAt: new Map(), looks };
  return desk;
}

async function look(desk: Desk): Promise<void> {
  const { token } = desk;
  if (!isWithin(RULES_MS, desk.loadedAt)) {
    desk.rules = (await social.pemmoAutoReplies(token)).rules ?? [];
    desk.loadedAt = Date.now();
  }
  if (desk.rules.length === 0) return;
  const list = chatList(token);
  await list.loadSoon();
  for (const chat of list.get().chats) await answer(token, desk, chat);
}

async function answer(token: string, desk: Desk, chat: DmChat): Promise<void> {
  const { thread_id, user, last } = chat;
  if (last?.kind !== 'text' || last.from !== 'them' || chat.last_auto) return;
  const at = last.created_at;
  if (at < desk.since || at <= (desk.lookedAt.get(thread_id) ?? 0)) return;
  desk.lookedAt.set(thread_id, at);

  const text = (chat.last_text ?? '').toLowerCase();
  const rule = desk.rules.find(({ trigger }) => text.includes(trigger));
  if (!rule) return;
  const fired = await social.pemmoAutoReplyFire(token, rule.trigger, user.user_id, at).catch(() => null);
  if (!fired?.ok || !fired.reply) return;
  await social
    .dmSend(token, { thread_id, kind: 'text', text: fired.reply, auto: true })
    .catch(() => undefined);
}
