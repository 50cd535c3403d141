/**
 * Turns the state of a running job into display text: a label for its stage, and one line with
 * percentage, sizes and time. The figures take absent numbers as zero and pass through small
 * formatters that keep no state. Unless the caller supplies a time left, it is worked out from the
 * average pace so far.
 */
export interface Progress {
  stage?: string;
  /** 0 to 1. */
  progress?: number;
  elapsedSeconds?: number;
  /** In place of the estimate from the progress so far; null for none. */
  etaSeconds?: number | null;
  /** Bytes. */
  sent?: number;
  total?: number;
}

const LABELS = new Map([
  ['queued', 'Queued…'],
  ['transcribing', 'Transcribing your voice…'],
  ['finishing', 'Security check + writing your caption…'],
  ['uploading', 'Uploading your story…'],
  ['preparing_post', 'Getting your post ready…'],
  ['uploading_post', 'Uploading your post…'],
  ['sharing_post', 'Finishing up…'],
]);
const SEPARATOR = '  ·  ';
const MEGABYTE = 1_048_576;

export function stageLabel(stage = 'queued'): string {
  return LABELS.get(stage) ?? 'Working on it…';
}

/** How far the work is: percentage, sizes, and the time left or spent. */
export function progressFigures({
  progress = 0,
  elapsedSeconds = 0,
  sent = 0,
  total,
  etaSeconds = estimated(progress, elapsedSeconds),
}: Progress): string {
  // Rounded down, so 0.999 reads 99% and 100% appears only at the full value.
  const parts = [`${Math.floor(clamp(progress) * 100)}%`];
  if (total) parts.push(`${size(sent)} / ${size(total)}`);
  parts.push(timeLeft(etaSeconds) ?? duration(elapsedSeconds));
  return parts.join(SEPARATOR);
}

export function clamp(progress: number): number {
  // `|| 0` catches NaN, which Math.min and Math.max would pass on.
  return Math.min(1, Math.max(0, progress || 0));
}

function estimated(progress: number, elapsed: number): number | null {
  // Assumes the pace so far holds: 30 s at 0.25 gives 30 / 0.25 - 30 = 90 s left. The lower limit
  // on progress also keeps zero out of the division.
  return progress < 0.04 || elapsed < 1 ? null : elapsed / progress - elapsed;
}

function timeLeft(seconds: number | null): string | null {
  if (seconds === null || !Number.isFinite(seconds)) return null;
  return Math.round(seconds) < 1 ? 'almost done' : `${duration(seconds)} left`;
}

function duration(seconds: number): string {
  // Rounding comes before the split, so 59.6 reads "1m 00s" and not "60s".
  const whole = Math.max(0, Math.round(seconds));
  return whole < 60 ? `${whole}s` : `${Math.floor(whole / 60)}m ${String(whole % 60).padStart(2, '0')}s`;
}

function size(bytes: number): string {
  if (bytes >= MEGABYTE) return `${(bytes / MEGABYTE).toFixed(1)} MB`;
  return `${Math.max(1, Math.round(bytes / 1024))} KB`;
}
