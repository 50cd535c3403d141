import { isUnseen, UNSEEN } from '#/shared/written';
import { refuse } from './refusal';

// What a request carries is unknown until it has passed one of these. Each takes the words that the
// sentence of a refusal begins with: text(body.name, 'Your name', { most: 40 }).

interface Length {
  /** In UTF-16 units, as the client counts. */
  most?: number;
}

const EMPTY_LINES = new RegExp(`\n[${UNSEEN}]*\n`, 'gu');
/** Characters that turn round the words after them. */
const TURNING = /[\u202a-\u202e\u2066-\u2069]/g;

/** A text with something to see in it, as it was sent. */
export function text(value: unknown, what: string, { most = 10_000 }: Length = {}): string {
  if (typeof value !== 'string' || isBlank(value)) refuse(400, `${what} is missing`);
  if (value.length > most) refuse(400, `${what} is too long`);
  return value;
}

/** null stands for a text that is absent or blank. */
export function optionalText(value: unknown, what: string, length?: Length): string | null {
  return isBlank(value) ? null : text(value, what, length);
}

/**
 * What somebody writes on a page that others scroll through, "" when there is nothing to see. Empty lines stand alone.
 */
export function paragraphs(value: unknown, what: string, length?: Length): string {
  return (optionalText(value, what, length) ?? '').trim().replace(EMPTY_LINES, '\n\n');
}

/** A name as people read it: one line, without characters that would turn round the sentence it stands in. */
export function name(value: unknown, what: string, length?: Length): string {
  return text(value, what, length)
    .replace(TURNING, '')
    .replace(/[\s\p{Cc}]+/gu, ' ')
    .trim();
}

export function id(value: unknown, what: string): string {
  if (typeof value === 'string' && /^[\w-]{1,64}$/.test(value)) return value;
  return refuse(400, isBlank(value) ? `${what} is missing` : `${what} isn't known here`);
}

export function optionalId(value: unknown, what: string): string | null {
  return isBlank(value) ? null : id(value, what);
}

export function flag(value: unknown, what: string): boolean {
  return typeof value === 'boolean' ? value : refuse(400, `${what} must be on or off`);
}

/** null stands for an absent flag. */
export function optionalFlag(value: unknown, what: string): boolean | null {
  return value === undefined || value === null ? null : flag(value, what);
}

interface Range {
  least?: number;
  most?: number;
  whole?: boolean;
}

export function number(value: unknown, what: string, range: Range = {}): number {
  const { least = -Number.MAX_SAFE_INTEGER, most = Number.MAX_SAFE_INTEGER, whole = false } = range;
  if (typeof value !== 'number' || !Number.isFinite(value)) refuse(400, `${what} must be a number`);
  if (whole && !Number.isInteger(value)) refuse(400, `${what} must be a whole number`);
  if (value < least) refuse(400, `${what} is too small`);
  if (value > most) refuse(400, `${what} is too large`);
  return value;
}

export function optionalNumber(value: unknown, what: string, range?: Range): number | null {
  return value === undefined || value === null ? null : number(value, what, range);
}

export function oneOf<const T extends string>(value: unknown, choices: readonly T[], what: string): T {
  return choices.find((choice) => choice === value) ?? refuse(400, `${what} isn't one of the choices`);
}

/** A list whose entries each pass `entry`; absent counts as empty. */
export function list<T>(
  value: unknown,
  what: string,
  entry: (value: unknown, what: string) => T,
  { most = 500 } = {},
): T[] {
  if (value === undefined || value === null) return [];
  if (!Array.isArray(value)) refuse(400, `${what} must be a list`);
  if (value.length > most) refuse(400, `${what} has too many entries`);
  return value.map((each) => entry(each, what));
}

/** For lists of ids in which an entry of another kind counts as nobody's, and isn't refused. */
export function looseText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** No app sends deeper records, and functions that walk through one would overflow the stack. */
const DEEPEST = 40;

export function depth(value: unknown, what: string): void {
  if (!isWithin(value, DEEPEST)) refuse(400, `${what} could not be read`);
}

/** A record that is kept as it was sent. `most: Infinity` for one whose depth and length are checked elsewhere. */
export function record(
  value: unknown,
  what: string,
  { most = 200_000 }: Length = {},
): Record<string, unknown> {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) refuse(400, `${what} is missing`);
  if (most === Infinity) return value as Record<string, unknown>;
  depth(value, what);
  if (JSON.stringify(value).length > most) refuse(400, `${what} is too long`);
  return value as Record<string, unknown>;
}

function isWithin(value: unknown, depth: number): boolean {
  if (typeof value !== 'object' || value === null) return true;
  const inside: unknown[] = Array.isArray(value) ? value : Object.values(value);
  return depth > 0 && inside.every((each) => isWithin(each, depth - 1));
}

export function isBlank(value: unknown): boolean {
  return value === undefined || value === null || (typeof value === 'string' && isUnseen(value));
}
