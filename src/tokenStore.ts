import { pause } from '#/lib/pause';
import * as kv from '#/platform/kv';
import * as secure from '#/platform/secure';

const PREFIX = 'morvex.tok.';
const TRIES = 4;
const TRY_AGAIN_MS = 150;

/** Keeps a value in secure storage. Where there is none it is kept nowhere: it is gone with the next launch. */
export async function putToken(id: string | number, value: string): Promise<void> {
  if (id === '' || !value) return;
  const key = keyOf(id);
  try {
    if (!(await secure.available())) return;
    await secure.set(key, value);
  } catch {
    return;
  }
  await kv.remove(key).catch(() => undefined);
}

/** Answers "" for nothing. Throws when the secure store can't be read now: what it holds may still be there. */
export async function readToken(id: string | number): Promise<string> {
  if (id === '') return '';
  const key = keyOf(id);
  const held = await readSecure(key);
  if (held) return held;

  // Old installs fell back to the plain store. Such a copy is moved once and leaves no trace there.
  const plain = await kv.get(key).catch(() => null);
  if (!plain) return '';
  await putToken(id, plain);
  await kv.remove(key).catch(() => undefined);
  return plain;
}

/** Like `readToken`, but a secure store that can't be read now counts as empty. */
export const getToken = (id: string | number) => readToken(id).catch(() => '');

export async function dropToken(id: string | number): Promise<void> {
  if (id === '') return;
  const key = keyOf(id);
  await secure.remove(key).catch(() => undefined);
  await kv.remove(key).catch(() => undefined);
}

export const putSecret = (name: string, value: string) => putToken(`x.${name}`, value);
export const readSecret = (name: string) => readToken(`x.${name}`);
export const getSecret = (name: string) => getToken(`x.${name}`);
export const dropSecret = (name: string) => dropToken(`x.${name}`);

/** The record as it may stand in plain storage. */
export function stripToken<T extends { token: string } | null | undefined>(record: T): T {
  return record ? { ...record, token: '' } : record;
}

function keyOf(id: string | number): string {
  return PREFIX + String(id).replace(/[^A-Za-z0-9._-]/g, '_');
}

async function readSecure(key: string): Promise<string | null> {
  for (let tries = 1; ; tries += 1) {
    try {
      return (await secure.available()) ? await secure.get(key) : null;
    } catch (error) {
      if (tries === TRIES) throw error;
      await pause(TRY_AGAIN_MS * tries);
    }
  }
}
