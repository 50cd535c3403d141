/** One piece of an upload and the time it took. */
export interface SentPiece {
  bytes: number;
  seconds: number;
}

export const FIRST_PIECE = 131_072;
const LARGEST_PIECE = 4_194_304;
const STEP = 65_536;
const SECONDS_A_PIECE = 0.8;

/** As much as this connection carries in a moment: small enough to lose, large enough to be worth a request. */
export function nextPieceSize({ bytes, seconds }: SentPiece): number {
  const wished = Math.round(((bytes / seconds) * SECONDS_A_PIECE) / STEP) * STEP;
  return Math.min(LARGEST_PIECE, Math.max(FIRST_PIECE, wished));
}

/** Bytes a second over the last pieces; null while that says nothing yet. */
export function averageRate(pieces: SentPiece[]): number | null {
  const sum = (pick: (piece: SentPiece) => number) => pieces.reduce((total, piece) => total + pick(piece), 0);
  const seconds = sum((piece) => piece.seconds);
  return seconds > 0.05 ? sum((piece) => piece.bytes) / seconds : null;
}
