import type { KeptPiece, StoredPiece } from '#/contract/overlays';

/** One clip of a video as the trimmer answers it; a list of them is in the order of playing. */
export interface ClipSegment {
  /** Seconds of the source. */
  a: number;
  b: number;
  /** Cut away. */
  off: boolean;
  /** Factors; absent: 1. */
  vol?: number;
  speed?: number;
}

/** The shortest clip that trimming or splitting may leave, in seconds. */
export const MIN_PIECE = 0.4;
const SAME = 0.001;
/** A cut this close to the video's ends is none. */
const EDGE = 0.05;

export function volOf(segment: Partial<ClipSegment> | null | undefined): number {
  const vol: unknown = segment?.vol;
  return typeof vol === 'number' && !Number.isNaN(vol) ? vol : 1;
}

export function speedOf(segment: Partial<ClipSegment> | null | undefined): number {
  return factor(segment?.speed);
}

/** What remains; neighbours that follow each other with the same settings are one piece. */
export function keptSegments(list: readonly ClipSegment[] | null | undefined): KeptPiece[] {
  const kept: KeptPiece[] = [];
  for (const segment of list ?? []) {
    if (segment.off) continue;
    const piece: KeptPiece = [segment.a, segment.b, volOf(segment), speedOf(segment)];
    const last = kept.at(-1);
    if (last && isSame(last[1], piece[0]) && isSame(last[2], piece[2]) && isSame(last[3], piece[3])) {
      last[1] = piece[1];
    } else kept.push(piece);
  }
  return kept;
}

/** As it is stored with a Moment; null when the video is used whole and unchanged. */
export function cutOrNull(
  list: readonly ClipSegment[] | null | undefined,
  duration: number,
): StoredPiece[] | null {
  const kept = keptSegments(list);
  const [first] = kept;
  if (!first) return null;
  const [start, end, vol, speed] = first;
  const isWhole = start <= EDGE && end >= duration - EDGE && isSame(vol, 1) && isSame(speed, 1);
  return kept.length === 1 && isWhole ? null : kept.map(toStored);
}

/** Seconds that the pieces play for. */
export function keptLength(pieces: readonly StoredPiece[] | null | undefined): number {
  return (pieces ?? []).reduce((sum, [start, end, , speed]) => sum + (end - start) / factor(speed), 0);
}

function toStored([a, b, vol, speed]: KeptPiece): StoredPiece {
  const start = round(a, 1000);
  const end = round(b, 1000);
  if (!isSame(speed, 1)) return [start, end, round(vol, 100), round(speed, 100)];
  return isSame(vol, 1) ? [start, end] : [start, end, round(vol, 100)];
}

function factor(speed: unknown): number {
  return typeof speed === 'number' && speed > 0 ? speed : 1;
}

function isSame(one: number, other: number): boolean {
  return Math.abs(one - other) <= SAME;
}

function round(value: number, parts: number): number {
  return Math.round(value * parts) / parts;
}

/** Cuts the clip at `t` in two; null where one of them would be too short. */
export function splitAt(list: readonly ClipSegment[], t: number): ClipSegment[] | null {
  const at = list.findIndex(({ a, b }) => a + MIN_PIECE < t && t < b - MIN_PIECE);
  const found = list[at];
  if (!found) return null;
  const { a, b, off } = found;
  return [...list.slice(0, at), { a, b: t, off }, { a: t, b, off }, ...list.slice(at + 1)];
}

/** The index of the clip that plays at `t`, or -1. */
export function pieceAt(list: readonly ClipSegment[], t: number): number {
  return list.findIndex(({ a, b }) => a <= t && t < b);
}

export function wholeClip(duration: number): ClipSegment[] {
  return [{ a: 0, b: Math.max(0.1, duration), off: false }];
}
