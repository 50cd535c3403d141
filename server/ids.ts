import { createHash, randomBytes, randomInt } from 'node:crypto';

/** Unique over all kinds of content; letters and digits only, so it can stand in paths, keys and lists. */
export function newId(): string {
  return randomBytes(10).toString('hex');
}

/** A text nobody can guess, for tokens and tickets. */
export function newSecret(): string {
  return randomBytes(32).toString('base64url');
}

export function newCode(): string {
  return String(randomInt(1_000_000)).padStart(6, '0');
}

/** What a person gives to friends: no letters or digits that are taken for each other. */
export function newInviteCode(): string {
  const signs = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';
  return Array.from({ length: 8 }, () => signs[randomInt(signs.length)]).join('');
}

/** Secrets are kept as this, so that a copy of the database signs nobody in. */
export function digest(...parts: string[]): string {
  return createHash('sha256').update(parts.join('\0')).digest('base64url');
}

/** Unix seconds, with milliseconds behind the point. */
export function now(): number {
  return Date.now() / 1000;
}
