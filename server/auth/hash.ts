import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';

const KEY_BYTES = 32;

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt);
  return `${salt.toString('base64')}.${key.toString('base64')}`;
}

/** Takes the same time when there is no account to compare with. */
export async function isPassword(password: string, kept: string | undefined): Promise<boolean> {
  const [salt = '', key = ''] = (kept ?? '').split('.');
  const right = Buffer.from(key, 'base64');
  const typed = await derive(password, Buffer.from(salt, 'base64'));
  return right.length === typed.length && timingSafeEqual(right, typed);
}

/** On another thread: nobody's event waits for somebody else's log-in. */
function derive(password: string, salt: Buffer): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    scrypt(password, salt, KEY_BYTES, (error, key) => (error ? reject(error) : resolve(key)));
  });
}
