import type { Block, ChatPeer } from '#/contract/chat';
import type { Core } from '../../core';
import { newId } from '../../ids';
import type { Naming } from '../../people/people';
import { refuse } from '../../refusal';
import type { Account } from '../../sessions';
import { hasCome, hasWritten, messagePage, unreadCount, type ChatView } from '../messages';
import { chatTime } from '../time';

/** A thread as one of the two has it. Flags are 0 or 1. */
export interface Side {
  thread_id: string;
  user_id: string;
  peer_id: string;
  accepted: number;
  hidden: number;
  cleared_before: number;
  pinned: number;
  muted_msgs: number;
  muted_calls: number;
  read_at: number;
  /** What the user calls the peer. */
  nickname: string | null;
}

export type Threads = ReturnType<typeof createThreads>;

export function createThreads({ db, people, presence, emit }: Core) {
  const threads = {
    with: (me: string, peer: string) =>
      db.get<Side>('SELECT * FROM thread_sides WHERE user_id = ? AND peer_id = ?', me, peer),

    /** The person that a caller names. Who blocked the caller is known to them only from a chat of the two. */
    named(me: string, call: Naming): Account {
      const account = people.named(call);
      if (!account || (people.blocks(account.id, me) && !threads.with(me, account.id))) {
        refuse(404, 'User not found');
      }
      return account;
    },

    /** The caller's own side of a thread that they name, or a refusal. */
    mine: (me: string, threadId: string): Side =>
      db.get<Side>('SELECT * FROM thread_sides WHERE thread_id = ? AND user_id = ?', threadId, me) ??
      refuse(404, "That conversation isn't there any more"),

    /** Makes the thread when the two have none yet. */
    open(me: string, peer: string): Side {
      const known = threads.with(me, peer);
      if (known) return known;
      const thread = newId();
      db.insert('threads', { id: thread, created_at: chatTime(db) });
      for (const [user, other] of new Map([
        [me, peer],
        [peer, me],
      ])) {
        db.insert('thread_sides', { thread_id: thread, user_id: user, peer_id: other });
      }
      return threads.mine(me, thread);
    },

    /** Whom one follows needs no permission to write. */
    hasAccepted: ({ accepted, user_id: user, peer_id: peer }: Side): boolean =>
      accepted === 1 || user === peer || people.follows(user, peer),

    peerAccepts(side: Side): boolean {
      const theirs = threads.with(side.peer_id, side.user_id);
      return theirs !== undefined && threads.hasAccepted(theirs);
    },

    /**
     * Whether what one does in the chat is told to the other. A request that isn't accepted stays one message to its
     * receiver, and to its sender it looks as if it still waited.
     */
    isOpen: (side: Side): boolean =>
      threads.peerAccepts(side) && (threads.hasAccepted(side) || !hasCome(db, side.thread_id, side.peer_id)),

    /** Wrote to somebody who hasn't answered the request yet. */
    isWaiting: (side: Side): boolean =>
      !threads.peerAccepts(side) && hasWritten(db, side.thread_id, side.user_id),

    /** A suspended account can be written to as little as one that blocked the caller. */
    blockOf(me: string, peer: string): Block {
      return blockFrom(
        people.blocks(me, peer),
        people.blocks(peer, me) || people.byId(peer)?.suspended_reason != null,
      );
    },

    refuseBlocked(me: string, peer: string): void {
      const block = threads.blockOf(me, peer);
      if (block === 'me') refuse(403, 'BLOCKED_ME|You blocked this account.');
      if (block === 'them') refuse(403, "BLOCKED_THEM|You can't message this account.");
    },

    peer(me: string, peer: string, nickname: string | null = null): ChatPeer & { last_seen: number | null } {
      return { ...people.summary(peer), nickname: nickname || null, ...presence.seenBy(me, peer) };
    },

    /**
     * Marks the chat as read. Tells the peer and the reader's other pages only if something was unread: otherwise two
     * open chats would make each other load for ever.
     */
    read(side: Side, page: string, tellsPeer: boolean): void {
      const { thread_id, user_id: me, peer_id: peer, read_at: readAt } = side;
      if (unreadCount(db, viewOf(side), readAt) === 0) return;
      const time = chatTime(db);
      db.run('UPDATE thread_sides SET read_at = ? WHERE user_id = ? AND peer_id = ?', time, me, peer);
      const event = { type: 'dm', thread_id, from: me, read_at: time } as const;
      emit(me, event, page);
      if (tellsPeer && threads.hasAccepted(side) && threads.blockOf(me, peer) === null) emit(peer, event);
    },

    /** Up to when the peer has read; 0 until they accept the chat, as looking at a request isn't told. */
    readByPeer({ user_id: me, peer_id: peer }: Side): number {
      const theirs = threads.with(peer, me);
      return theirs && threads.hasAccepted(theirs) ? theirs.read_at : 0;
    },

    /** Something in the thread changed: the peer's phone and the caller's others load it again. */
    tellChange({ thread_id, user_id: me, peer_id: peer }: Side, page: string | null, tellsPeer = true): void {
      const sender = { username: people.summary(me).username };
      emit(tellsPeer ? [me, peer] : me, { type: 'dm', thread_id, from: me, sender }, page);
    },

    messages: (side: Side, most: number, before: number | null = null) =>
      messagePage(db, viewOf(side), { most, before }),
  };
  return threads;
}

/** Where both blocked each other, each is told of their own block, the one they can take back. */
export function blockFrom(isMine: boolean, isTheirs: boolean): Block {
  return isMine ? 'me' : isTheirs ? 'them' : null;
}

export function viewOf({ thread_id: chat, user_id: viewer, cleared_before: clearedBefore }: Side): ChatView {
  return { chat, viewer, clearedBefore };
}
