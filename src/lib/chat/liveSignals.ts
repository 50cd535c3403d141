import type { GroupTypingEvent, PresenceEvent } from '#/contract/events';
import { createBus } from '../store';

export interface GroupTypingSignal extends Pick<GroupTypingEvent, 'group_id' | 'from' | 'name'> {
  stop: boolean;
}

const typing = createBus<[userId: string]>();
const typingStop = createBus<[userId: string, immediate: boolean]>();
const groupTyping = createBus<[GroupTypingSignal]>();
const presence = createBus<[PresenceEvent]>();
const peerRead = createBus<[threadId: string, userId: string, readAt: number]>();

export const onTyping = typing.on;
export const notifyTyping = typing.emit;

export const onTypingStop = typingStop.on;
/** `immediate`: their message has arrived, so the typing bubble needs no farewell. */
export function notifyTypingStop(userId: string, immediate = false): void {
  typingStop.emit(userId, immediate);
}

export const onGroupTyping = groupTyping.on;
export const notifyGroupTyping = groupTyping.emit;

/** Somebody went online or offline. */
export const onPresence = presence.on;
export const notifyPresence = presence.emit;

/** Somebody has read a conversation up to a time in Unix seconds. */
export const onPeerRead = peerRead.on;
export const emitPeerRead = peerRead.emit;
