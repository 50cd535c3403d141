import { deleteDocument, keepDocument, readFile, writeCacheFile } from '#/platform/files';
import { onceGone } from '#/platform/otherTabs';
import { changeText, readText } from '../keepText';
import { PAGE_HEADER } from '../pageName';
import { createQueue } from '../queue';
import type { Outgoing, TakeState } from '../voice/take';

/** A recorded voice that its author hasn't shared yet, as a phone may end the app while they look at another one. */
interface Begun<Words> {
  seconds: number;
  shape: number[] | null;
  /** Of its recording, among the app's documents. */
  uri: string;
  mimeType: string;
  words: Words;
  /** The page, or run of the app, that has it in memory, too. */
  page: string;
}

const keyOf = (owner: string) => `kivo.begunVoice.v1.${owner}`;

/** What is given up while it is still being stored goes after that. */
const inTurn = createQueue();

export function keepBegunVoice<Words>(
  owner: string,
  { take, seconds, shape }: TakeState,
  words: Words,
): void {
  if (!take) return;
  const { uri, mimeType } = take;
  const begun = { seconds, shape, mimeType, words, page: PAGE_HEADER['X-Page'] };
  inTurn(async () => {
    const kept: Begun<Words> = { ...begun, uri: await keepDocument(uri, `begun_${owner}`) };
    await changeText(keyOf(owner), () => JSON.stringify(kept));
  }).catch(() => undefined);
}

/** Stores new words at once: a browser's page that closes has no time left for it. */
export function keepBegunWords<Words>(owner: string, words: Words): void {
  inTurn(() =>
    changeText(keyOf(owner), (text) => {
      const begun = JSON.parse(text ?? 'null') as Begun<Words> | null;
      // Another tab may have stored its own voice since.
      return begun?.page === PAGE_HEADER['X-Page'] ? JSON.stringify({ ...begun, words }) : text;
    }),
  ).catch(() => undefined);
}

/** Hands over what an earlier run of the app has left, and what another tab has once that is gone. */
export async function takeUpBegunVoice<Words>(
  owner: string,
  show: (voice: Outgoing, words: Words) => Promise<void>,
): Promise<void> {
  const begun = JSON.parse((await readText(keyOf(owner))) ?? 'null') as Begun<Words> | null;
  if (!begun) return;
  const { uri, mimeType, words, page, ...length } = begun;
  await onceGone(page, async () => {
    const address = await writeCacheFile(`begun_${owner}`, await readFile(uri), mimeType);
    await show({ ...length, file: Promise.resolve({ uri: address, mimeType }) }, words);
  });
}

/** It is being shared, or its author has given it up. */
export function dropBegunVoice(owner: string): void {
  inTurn(async () => {
    const begun = JSON.parse((await readText(keyOf(owner))) ?? 'null') as Begun<unknown> | null;
    if (!begun) return;
    await changeText(keyOf(owner), () => null);
    await deleteDocument(begun.uri);
  }).catch(() => undefined);
}
