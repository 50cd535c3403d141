import { isServerAddress } from '#/config';
import type { Gets } from '#/contract/gets';
import { sendOnce } from './send';

const ANSWER_MS = 8_000;
/** Servers in one's own network, called by numbers or a computer's plain name, have no certificate. */
const LOCAL = /^([\d.]+|[^.:/]+|[^:/]+\.local)(:\d+)?(\/|$)/i;

/** Finds the Kivo server at a typed address and answers its whole address; throws what is wrong with it. */
export async function findServer(typed: string): Promise<string> {
  const text = typed.trim().replace(/\/+$/, '');
  const address = text.includes('://') ? text : `${LOCAL.test(text) ? 'http' : 'https'}://${text}`;
  if (!isServerAddress(address)) throw new Error('That is no address.');
  const reply = await sendOnce(`${address}/auth/username_available?u=kivo`, {}, ANSWER_MS).catch(() => {
    throw new Error('Nothing answers there. Does the server run, and is this phone in its network?');
  });
  if (!isOurs(reply.text)) throw new Error('Something other than Kivo answers there.');
  return address;
}

function isOurs(text: string): boolean {
  try {
    const reply = JSON.parse(text) as Partial<Gets['/auth/username_available']['reply']> | null;
    return typeof reply?.available === 'boolean';
  } catch {
    return false;
  }
}
