import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { createTurns } from '../turns';

const KEY_BYTES = 32;
/** Hashing takes two of Node's four threads at most: files are read on them, too. */
const inTurn = createTurns(2);

export async function hashPassword(password: string, network = ''): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, network);
  return `${salt.toString('base64')}.${key.toString('base64')}`;
}

/**
 * Takes the same time when there is no account to compare with. Callers in one network wait for each other; one who has
 * hung up, as `signal` says, is left out.
 */
export async function isPassword(
  password: string,
  kept: string | undefined,
  network: string,
  signal?: AbortSignal,
): Promise<boolean> {
  const [salt = '', key = ''] = (kept ?? '').split('.');
  const right = Buffer.from(key, 'base64');
  const typed = await derive(password, Buffer.from(salt, 'base64'), network, signal);
  return right.length === typed.length && timingSafeEqual(right, typed);
}

/** On another thread: nobody's event waits for somebody else's log-in. */
function derive(password: string, salt: Buffer, network: string, signal?: AbortSignal): Promise<Buffer> {
  const work = () =>
    new Promise<Buffer>((resolve, reject) => {
      scrypt(password, salt, KEY_BYTES, (error, key) => (error ? reject(error) : resolve(key)));
    });
  return inTurn(work, network, signal);
}
