/*
 * Sends photos and voice messages whose byte counts are unique, and follows each by that count
 * through phone, chat and server. `parcels` holds what the authors want; `findOwn` matches it with
 * the rows of the open chat, `stored` with the server's tables. `disturbed` and `looks` note what
 * may be lost or was seen to fail. In the end `mend` opens chats and repairs what `open` still
 * lists, before `faults` judges the result.
 */
import type { ChatRow } from '#/lib/chat/conversation/types';
import { FILE_MAGIC, TAG_BYTES } from '#/shared/sealedFile';
import { findUntold, openOn, type Place, type SentOff } from './told';
import { KEPT_MS, LOOK_MS, PATIENCE_MS, type Day, type Habit, type Hand } from './world';

/** A photo or a voice message. Its size tells it from all others. */
interface Parcel extends SentOff {
  name: string;
  size: number;
  isGone: boolean;
  /** When its author last did something with it, in ms. */
  touchedAt: number;
  /** The app was ended before the disk had it, or its account left the phone: it may be lost. */
  mayBeLost: boolean;
  /** The app was ended while it was taken back: its author will look again. */
  isDoubtful: boolean;
}

const FIRST_SIZE = 1_000;
/**
 * What sealing adds to a file. It is taken off the server's sizes to get back to a parcel's own.
 */
const SEALING_BYTES = FILE_MAGIC.length + TAG_BYTES;
const MOST_PHOTOS = 3;
const WRITING_MS = [20, 300] as const;
/**
 * How recently a parcel must have been touched for the end of the app to leave its taking back in
 * doubt.
 */
const UNDER_WAY_MS = 30_000;
const MOST_TRIES = 8;
const PATHS = ['/dm/unsend', '/groups/unsend'];

/** People send photos and voice messages to each other and to the group, tap those that failed, and take them back. */
export function files(day: Day): Habit {
  const { chance, clock, group, hands, network, parted, server, tell } = day;
  const parcels: Parcel[] = [];
  // Phone and account both count, since a phone can change accounts.
  const isOf = ({ on, by }: Parcel, hand: Hand) => on === hand && by === hand.owner.id;

  function wrap(hand: Hand, to: Place, kind: string): Parcel {
    const name = `${kind} ${parcels.length} of ${hand.owner.name} to ${to.name}`;
    tell(`${hand.phone.name} sends "${name}"`);
    const parcel: Parcel = {
      name,
      size: FIRST_SIZE + parcels.length,
      on: hand,
      by: hand.owner.id,
      to,
      sentAt: clock.now(),
      touchedAt: clock.now(),
      isSeen: false,
      isGone: false,
      mayBeLost: false,
      isDoubtful: false,
    };
    parcels.push(parcel);
    return parcel;
  }

  function send(hand: Hand): void {
    const { phone } = hand;
    const { chat, to } = openOn(day, hand) ?? {};
    if (!chat || !to) return;
    if (chance.happens(0.5)) {
      const photos = chance.between(1, MOST_PHOTOS);
      // Wrapped inside the callback, so that no photo is expected until the pick takes place.
      phone.willPick(() => Array.from({ length: photos }, () => phone.take(wrap(hand, to, 'photo').size)));
      return void chat.attach('gallery', chance.happens(0.5));
    }
    const { size } = wrap(hand, to, 'voice');
    const written = chance.between(...WRITING_MS);
    // The message is sent while its file is still being written; the chat gets a promise that is
    // kept 20 to 300 ms later.
    const file = new Promise<{ uri: string; mimeType: string }>((resolve) => {
      clock.own().setTimeout(() => resolve({ uri: phone.take(size), mimeType: 'audio/mp4' }), written);
    });
    chat.sendVoice({ seconds: 4, file }, chance.happens(0.5));
  }

  /** The own files that the open chat shows, and what they are. */
  function findOwn(hand: Hand): { row: ChatRow; parcel: Parcel }[] {
    const rows = openOn(day, hand)?.chat.get().rows ?? [];
    return rows.flatMap((row) => {
      if (row.from !== 'me' || row.vanishing || (row.kind !== 'image' && row.kind !== 'voice')) return [];
      const sql = 'SELECT size FROM media WHERE id = ?';
      // The server's size counts if it has the file, otherwise that of the file on the phone. For
      // the parcel of 1,003 bytes both come to 1,003.
      const sealed = row.media_id && server.app()?.db.get<{ size: number }>(sql, row.media_id)?.size;
      const size = sealed ? sealed - SEALING_BYTES : hand.phone.sizeOf(row.localUri);
      const parcel = parcels.find((each) => each.size === size);
      return parcel ? [{ row, parcel }] : [];
    });
  }

  function again(hand: Hand, row: ChatRow, parcel: Parcel): void {
    tell(`${hand.phone.name} taps "${parcel.name}"`);
    // A new try is a new sending: its failure must be told again, and excuses count from now on.
    Object.assign(parcel, { sentAt: clock.now(), isSeen: false });
    openOn(day, hand)?.chat.retry(row);
  }

  function takeBack(hand: Hand, row: ChatRow, parcel: Parcel): void {
    tell(`${hand.phone.name} takes back "${parcel.name}"${row.state ? ` (${row.state})` : ''}`);
    Object.assign(parcel, { isGone: true, isDoubtful: false, touchedAt: clock.now() });
    openOn(day, hand)?.chat.unsend(row);
  }

  /** Looks at one of the last that were sent from this phone. */
  function look(hand: Hand): void {
    const found = findOwn(hand).filter(({ parcel }) => isOf(parcel, hand) && !parcel.isGone);
    if (found.length === 0) return;
    // Among the last four. A failed one is tapped in 60 of 100 cases and taken back in 16 (0.4 ×
    // 0.4); any other is taken back in 40.
    const { row, parcel } = chance.pick(found.slice(-4));
    if (row.state === 'failed' && chance.happens(0.6)) again(hand, row, parcel);
    else if (chance.happens(0.4)) takeBack(hand, row, parcel);
  }

  /** Of what the server has: the chat, by size. */
  function stored(): { size: number; chat: string; isCleared: number }[] {
    // `isCleared` is 1 if the sender cleared the chat at or after the message's time. Without a
    // side or a clearing it is 0, thanks to the outer join and `coalesce`.
    const sql = `SELECT size - ${SEALING_BYTES} AS size, chat_id AS chat,
        messages.created_at <= coalesce(cleared_before, 0) AS isCleared
      FROM messages JOIN media ON media.id = media_id LEFT JOIN thread_sides ON thread_id = chat_id AND user_id = sender_id
      WHERE unsent = 0`;
    return server.app()!.db.all(sql);
  }

  function chatOf({ by, to }: Parcel): string | undefined {
    const sql = 'SELECT thread_id AS id FROM thread_sides WHERE user_id = ? AND peer_id = ?';
    // A group's id is its chat's id too; between two people the thread is looked up from the
    // author's side.
    return to.id === group ? group : server.app()!.db.get<{ id: string }>(sql, by, to.id)?.id;
  }

  // Excuses only absence: the parcel may be lost, or the two were parted since it was sent.
  const isExcused = ({ mayBeLost, by, to, sentAt }: Parcel) => mayBeLost || parted.since(by, to.id, sentAt);

  /** What isn't as its author wants it, and what they can do about it. */
  function open(hand: Hand): Parcel[] {
    const there = new Map(stored().map(({ size, isCleared }) => [size, isCleared]));
    return parcels.filter((parcel) => {
      if (!isOf(parcel, hand)) return false;
      const { size, isGone, isDoubtful, touchedAt } = parcel;
      if (!isGone) return !there.has(size) && !isExcused(parcel);
      // A request to take something back failed at or after the last touch, so the parcel may
      // rightly still be there.
      const mayStay = PATHS.some((path) => network.failedAt(hand.phone.name, path) >= touchedAt);
      // Exactly 0 means there and not cleared. A missing one gives undefined, and a cleared one
      // gives 1, which its author can't reach any more.
      return there.get(size) === 0 && (isDoubtful || mayStay);
    });
  }

  return {
    acts: [
      [3, send],
      [1.5, look],
    ],

    disturbed(hand, how) {
      for (const parcel of parcels) {
        if (parcel.on !== hand) continue;
        const age = clock.now() - parcel.touchedAt;
        // Concerns only the parcels of the account in use, whereas the end of the app below
        // concerns all from this phone.
        if (how === 'left' && isOf(parcel, hand)) parcel.mayBeLost = true;
        if (how !== 'ended') continue;
        // Nobody can be expected to have been told by an app that has ended.
        parcel.isSeen = true;
        parcel.isDoubtful ||= age < UNDER_WAY_MS;
        // A recent parcel survives only if the phone has kept its file; an older one isn't put in
        // doubt.
        if (clock.now() - parcel.sentAt < KEPT_MS) parcel.mayBeLost ||= !hand.phone.hasKeptFile(parcel.size);
      }
    },

    looks(hand) {
      for (const { row, parcel } of findOwn(hand)) parcel.isSeen ||= row.state === 'failed';
    },

    findUntold: (hand) =>
      open(hand).flatMap((parcel) => (parcel.isGone ? [] : findUntold(day, parcel.name, parcel))),

    async mend() {
      for (let tries = 0; tries < MOST_TRIES; tries += 1) {
        const busy = hands.flatMap((hand) => {
          // One per hand and round, as a phone shows one chat at a time.
          const [first] = open(hand);
          return first ? [{ hand, to: first.to }] : [];
        });
        if (busy.length === 0) break;
        for (const { hand, to } of busy) {
          const app = hand.phone.app();
          if (to.id === group) app?.talkIn(group);
          else app?.talkTo(day.people.find(({ id }) => id === to.id)!);
        }
        // The rows must have loaded before `findOwn` can read them.
        await clock.pass(LOOK_MS);
        for (const { hand } of busy) {
          // Asked anew, because some may have arrived or gone during the wait.
          const wanted = new Set(open(hand));
          for (const { row, parcel } of findOwn(hand)) {
            if (!wanted.has(parcel)) continue;
            if (parcel.isGone) takeBack(hand, row, parcel);
            else if (row.state === 'failed') again(hand, row, parcel);
          }
        }
        await clock.pass(PATIENCE_MS);
      }
      for (const { phone } of hands) phone.app()?.closeChat();
    },

    faults() {
      const all = stored();
      return parcels.flatMap((parcel) => {
        const { name, size, isGone, isDoubtful, mayBeLost } = parcel;
        const places = all.filter((each) => each.size === size);
        const [place] = places;
        if (isGone) {
          // Doubt alone is no excuse: the message must also be cleared from its author's view,
          // where `mend` couldn't take it back.
          const isOutOfSight = mayBeLost || (isDoubtful && place?.isCleared);
          return place && !isOutOfSight ? [`"${name}" was taken back and is still there`] : [];
        }
        if (!place && isExcused(parcel)) return [];
        // Reports both none and several; an excuse covers only none, so a doubled parcel is a
        // fault in any case.
        if (!place || places.length > 1) return [`"${name}" is there ${places.length} times`];
        return place.chat === chatOf(parcel) ? [] : [`"${name}" is in somebody else's chat`];
      });
    },
  };
}
