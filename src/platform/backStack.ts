/** Answers true when it took the press: nobody else is asked then. */
export type BackListener = () => boolean;

/**
 * Where something lies that back can close: on which level, since when, and inside of what. Higher levels are asked
 * first, then what opened later; what lies inside of something comes before that.
 */
export interface BackPlace {
  inside: BackPlace | null;
  /** What it was opened from. A layer over the whole app is inside of nothing. */
  from: BackPlace | null;
  level: number;
  /** Counts the openings; 0 while it is closed: neither it nor anything inside is asked then. */
  opened: number;
}

interface Entry {
  call: BackListener;
  place: BackPlace;
  since: number;
}

/** Whatever closes so soon after a press was closed by it. */
const CLOSES_MS = 300;

const stack: Entry[] = [];
let openings = 0;
let pressedAt = -Infinity;

export function createBackPlace(inside: BackPlace | null = null, from = inside): BackPlace {
  return { inside, from, level: 0, opened: 0 };
}

export function openBackPlace(place: BackPlace, level: number): void {
  openings += 1;
  place.level = level;
  place.opened = openings;
}

export function closeBackPlace(place: BackPlace): void {
  place.opened = 0;
}

/** Without a place the listener stands above everything that the app draws. */
export function addBackListener(call: BackListener, place?: BackPlace): () => void {
  openings += 1;
  const entry = {
    call,
    place: place ?? { inside: null, from: null, level: Infinity, opened: openings },
    since: openings,
  };
  stack.push(entry);
  return () => {
    const at = stack.indexOf(entry);
    if (at >= 0) stack.splice(at, 1);
  };
}

/** Asks the listeners, the innermost first; true when one of them took the press. */
export function pressBack(): boolean {
  pressedAt = Date.now();
  for (const entry of [...stack].sort(innermostFirst)) {
    if (!stack.includes(entry) || !wayTo(entry.place).every((place) => place.opened > 0)) continue;
    try {
      if (entry.call()) return true;
    } catch (error) {
      console.warn('a back listener failed', error);
    }
  }
  return false;
}

/** Whether what closed at this moment was closed by the back button. */
export function wasGoingBack(at: number): boolean {
  return Math.abs(at - pressedAt) < CLOSES_MS;
}

export function hasBackListeners(): boolean {
  return stack.length > 0;
}

function innermostFirst(a: Entry, b: Entry): number {
  const wayA = wayTo(a.place);
  const wayB = wayTo(b.place);
  const fork = wayA.findIndex((place, depth) => place !== wayB[depth]);
  const placeA = wayA[fork];
  const placeB = wayB[fork];
  if (placeA && placeB) return placeB.level - placeA.level || placeB.opened - placeA.opened;
  return wayB.length - wayA.length || b.since - a.since;
}

/** From the outermost place to this one. */
function wayTo(place: BackPlace): BackPlace[] {
  const way: BackPlace[] = [];
  for (let at: BackPlace | null = place; at; at = at.inside) way.unshift(at);
  return way;
}
