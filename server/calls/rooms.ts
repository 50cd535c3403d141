import type { Signal } from '#/contract/calls';
import type { PollEvent } from '#/contract/events';
import type { UserSummary } from '#/contract/user';
import type { Events } from '../events';
import { newId } from '../ids';
import { isSamePage } from '../pages';
import { refuse } from '../refusal';
import { repeat, steadyNow } from '../timers';
import type { CallApps } from './apps';

/** One page or app in a call: the same person may have others open. */
export interface Party {
  user: string;
  page: string;
}

interface Room {
  caller: Party;
  callee: string;
  /** The callee's app that answered; null while it rings. */
  answeredBy: string | null;
  ringsUntil: number;
  invitation: PollEvent;
  /** The callee has muted this caller: it rings out unheard. */
  isMuted: boolean;
}

const SWEEP_MS = 250;
const ENDED = 'This call has ended';

/** Calls between two people. The apps have no clock of their own: what rings too long or fell silent ends here. */
export function createCallRooms(emit: Events['emit'], apps: CallApps, ringSeconds: number) {
  const rooms = new Map<string, Room>();
  const stopSweep = repeat(sweep, SWEEP_MS);
  apps.onRestart(leaveAll);

  return {
    invite(caller: Party, from: UserSummary, callee: string, video: boolean, isMuted: boolean): string {
      // Two calls that cross would each find the other side busy.
      const isCalled = [...rooms.values()].some(
        (room) =>
          room.caller.user === callee &&
          room.callee === caller.user &&
          room.answeredBy === null &&
          !room.isMuted,
      );
      if (isCalled) refuse(409, 'They are calling you right now');
      leaveAll(caller.page);
      endRinging(caller);
      apps.heard(caller.page);
      const room = newId();
      const ringsUntil = steadyNow() + ringSeconds * 1000;
      const invitation: PollEvent = { type: 'call_invite', room, from, video };
      rooms.set(room, { caller, callee, answeredBy: null, ringsUntil, invitation, isMuted });
      if (!isMuted) emit(callee, invitation);
      return room;
    },

    /** What rings for this person right now. */
    invitationsFor: (user: string): PollEvent[] =>
      [...rooms.values()]
        .filter((room) => room.callee === user && room.answeredBy === null && !room.isMuted)
        .map((room) => room.invitation),

    accept({ user, page }: Party, id: string): void {
      const room = rooms.get(id);
      if (room?.callee !== user) refuse(404, ENDED);
      if (isIn(page, room.answeredBy)) return;
      if (room.answeredBy !== null) refuse(409, 'You answered this call on another device');
      leaveAll(page);
      apps.heard(page);
      room.answeredBy = page;
      emit(room.caller.user, { type: 'call_accept', room: id });
      emit(user, { type: 'call_end', room: id }, page);
    },

    /** Either side ends the call; the callee's other apps only have a say while it rings. */
    hangUp(party: Party, id: string): void {
      const room = rooms.get(id);
      if (!room || !takesPart(room, party)) refuse(404, ENDED);
      end(id, room, party.page);
    },

    signal(party: Party, id: string, signal: Signal): void {
      const room = rooms.get(id);
      if (!room || !takesPart(room, party)) refuse(404, ENDED);
      if (room.answeredBy === null) refuse(409, 'Nobody has answered this call yet');
      const other = party.user === room.caller.user ? room.callee : room.caller.user;
      emit(other, { type: 'signal', room: id, ...signal });
    },

    /** The server stops: nobody is left in a call that can't be ended any more. */
    close(): void {
      stopSweep();
      for (const [id, room] of rooms) end(id, room);
    },
  };

  function takesPart({ caller, callee, answeredBy }: Room, { user, page }: Party): boolean {
    if (isSamePage(page, caller.page)) return true;
    return user === callee && (answeredBy === null || isSamePage(page, answeredBy));
  }

  /** Tells everybody's apps but the one that ended it, which has closed its call already. */
  function end(id: string, { caller, callee, isMuted }: Room, by: string | null = null): void {
    rooms.delete(id);
    emit(isMuted ? caller.user : [caller.user, callee], { type: 'call_end', room: id }, by);
  }

  /** An app that calls, answers or starts anew has left the call that it was in. */
  function leaveAll(page: string): void {
    for (const [id, room] of rooms) {
      if (isSamePage(page, room.caller.page) || isIn(page, room.answeredBy)) end(id, room, page);
    }
  }

  /** Nobody calls two people at once. What was answered on another device goes on. */
  function endRinging({ user, page }: Party): void {
    for (const [id, room] of rooms) {
      if (room.caller.user === user && room.answeredBy === null) end(id, room, page);
    }
  }

  function sweep(): void {
    for (const [id, room] of rooms) {
      const rangOut = room.answeredBy === null && room.ringsUntil <= steadyNow();
      const pages = [room.caller.page, room.answeredBy];
      const isLeft = pages.some((page) => page !== null && apps.isSilent(page));
      if (rangOut || isLeft || apps.isOut(room.caller.user) || apps.isOut(room.callee)) end(id, room);
    }
  }
}

function isIn(page: string, answeredBy: string | null): boolean {
  return answeredBy !== null && isSamePage(page, answeredBy);
}
