import type { Day, Hand } from './world';
import { GROUP_NAME } from './yesterday';

/** A chat with a person, or a group. */
export interface Place {
  /** Of the person, or the group. */
  id: string;
  name: string;
}

/** Something that was sent off in a chat, from its author's side. */
export interface SentOff {
  on: Hand;
  /** The author's id. */
  by: string;
  to: Place;
  /** The last time, in ms. */
  sentAt: number;
  /** Its author has seen in the open chat that it isn't sent, or the app ended before it could tell them. */
  isSeen: boolean;
}

/** What the author of something unsent should have been told and wasn't: the list of chats and a toast name the chat. */
export function findUntold({ toasts }: Day, what: string, { on, by, to, sentAt, isSeen }: SentOff): string[] {
  const line = on.phone.app()?.lineOf(to.id) ?? '';
  if (!line.startsWith('Not sent: '))
    return [`"${what}" isn't sent, and the list of ${on.phone.name} says "${line}"`];
  const isTold = toasts.some(
    (toast) =>
      toast.on === on.phone.name && toast.by === by && toast.at >= sentAt && toast.text.endsWith(to.name),
  );
  return isTold || isSeen ? [] : [`"${what}" isn't sent, and nobody told ${on.phone.name}`];
}

/** The chat that is open on a phone. */
export function openOn({ group }: Pick<Day, 'group'>, { phone }: Hand) {
  const direct = phone.app()?.openChat();
  const chat = direct?.chat ?? phone.app()?.openGroup();
  const to: Place = direct?.peer ?? { id: group, name: GROUP_NAME };
  return chat ? { chat, to } : null;
}
