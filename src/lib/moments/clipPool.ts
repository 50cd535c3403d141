import type { VideoPlayer } from '#/platform/video';
import { tryLater } from '../serverBack';

export interface Grant {
  player: VideoPlayer;
  /** It held the video already. */
  ready: boolean;
}

/** Somebody who shows a player's video. Only the newest of them drives it. */
export interface Claimant {
  set: (newest: boolean) => void;
}

/** A few players lent to all the cards of a list, which ask for them by the address of their video. */
export interface ClipPool {
  /** null when none is free; then `grant` is called once one is. */
  take: (address: string, grant?: (granted: Grant) => void) => Grant | null;
  cancel: (grant: (granted: Grant) => void) => void;
  claim: (player: VideoPlayer, claimant: Claimant) => void;
  release: (player: VideoPlayer, claimant: Claimant) => void;
  /** What is in front, and what should be ready after it. */
  setWant: (focus: string | null, next: string | null) => void;
  /** Ask before acting on a player's event: it may have gone to somebody else. */
  holds: (player: VideoPlayer, address: string) => boolean;
}

interface Slot {
  player: VideoPlayer;
  address: string | null;
  /** The oldest first. */
  claimants: Claimant[];
  /** Counts up; 0: never. */
  lentAt: number;
  /** How often its video was asked for again. */
  tries: number;
}

export function createClipPool(players: readonly VideoPlayer[]): ClipPool {
  const slots: Slot[] = players.map((player) => ({
    player,
    address: null,
    claimants: [],
    lentAt: 0,
    tries: 0,
  }));
  let waiting: { address: string; grant: (granted: Grant) => void }[] = [];
  let want: { focus: string | null; next: string | null } = { focus: null, next: null };
  let lent = 0;

  for (const slot of slots) {
    let stop = () => {};
    slot.player.on('statusChange', ({ status }) => {
      stop();
      const { address } = slot;
      if (status !== 'error' || !address) return;
      stop = tryLater(slot.tries, () => {
        if (slot.address === address) load(slot, address, slot.tries + 1);
      });
    });
  }

  /** Players that nobody shows, the one that has rested longest first. */
  const free = () =>
    slots.filter(({ claimants }) => claimants.length === 0).sort((a, b) => a.lentAt - b.lentAt);

  function load(slot: Slot, address: string, tries = 0): void {
    Object.assign(slot, { address, tries });
    try {
      slot.player.pause();
      slot.player.loop = true;
      slot.player.replace(address);
    } catch {
      slot.address = null;
    }
  }

  function lend(slot: Slot, address: string): Grant {
    const ready = slot.address === address && slot.player.status !== 'error';
    if (!ready) load(slot, address);
    slot.lentAt = ++lent;
    return { player: slot.player, ready };
  }

  function settle(): void {
    // The newest request first: its card is the one that people look at.
    for (let rested = free(); waiting.length > 0 && rested.length > 0; rested = free()) {
      const { address, grant } = waiting.pop()!;
      grant(lend(rested.find((slot) => slot.address === address) ?? rested[0]!, address));
    }
    const { focus, next } = want;
    if (waiting.length > 0 || !next || next === focus || slots.some(({ address }) => address === next))
      return;
    const spare = free().find(({ address }) => !address || address !== focus);
    if (!spare) return;
    try {
      spare.player.muted = true;
    } catch {
      // The card that takes this player next sets its sound.
    }
    load(spare, next);
  }

  const slotOf = (player: VideoPlayer) => slots.find((slot) => slot.player === player);
  const tell = ({ claimants }: Slot) =>
    claimants.forEach((claimant, index) => claimant.set(index === claimants.length - 1));

  return {
    take(address, grant) {
      const rested = free();
      const slot =
        slots.find((each) => each.address === address) ??
        rested.find((each) => !each.address || each.address !== want.next) ??
        rested[0];
      if (slot) return lend(slot, address);
      if (grant) waiting.push({ address, grant });
      return null;
    },
    cancel(grant) {
      waiting = waiting.filter((request) => request.grant !== grant);
    },
    claim(player, claimant) {
      const slot = slotOf(player);
      if (!slot) return;
      slot.claimants = [...slot.claimants, claimant];
      tell(slot);
    },
    release(player, claimant) {
      const slot = slotOf(player);
      if (!slot) return;
      slot.claimants = slot.claimants.filter((other) => other !== claimant);
      slot.claimants.at(-1)?.set(true);
      if (slot.claimants.length === 0) {
        try {
          player.pause();
        } catch {
          // It plays nothing then.
        }
      }
      settle();
    },
    setWant(focus, next) {
      want = { focus: focus || null, next: next || null };
      settle();
    },
    holds: (player, address) => slotOf(player)?.address === address,
  };
}
