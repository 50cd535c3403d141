import { randomBytes } from '#/platform/random';

/** Goes along with what is written, and with every retry: the server then knows it again, and nothing stands twice. */
export function newClientId(): string {
  return Array.from(randomBytes(12), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
