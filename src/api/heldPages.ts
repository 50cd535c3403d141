import type { Body, Reply } from '#/contract';
import { digestOf } from '#/shared/digest';
import { post } from './request';

/** A list as it came. */
interface Held {
  text: string;
  digest: string;
}

type Paths = '/dm/open' | '/groups/open';
type Lists<P extends Paths> = keyof NonNullable<Body<P>['held']> & keyof Reply<P> & string;

/** This many copies are enough: only the page of an open chat is asked for every few seconds. */
const MOST = 6;

/** By account and page; the one asked for last comes last. */
const pages = new Map<string, Partial<Record<string, Held>>>();

/**
 * Like `post`, for a page that is asked for again and again. Lists that this phone has from the last time aren't sent
 * again: they are read from the copy of what came then. `page` names it among those of the account.
 */
export async function postAgain<P extends Paths>(
  path: P,
  body: Body<P> & { token: string },
  page: string,
  names: Lists<P>[],
): Promise<Reply<P>> {
  const key = `${body.token} ${page}`;
  // The reply leaves out what is in these copies, even if another reply replaces them meanwhile.
  const known = pages.get(key) ?? {};
  const digests = names.flatMap((name) => (known[name] ? [[name, known[name].digest]] : []));
  const asked = digests.length > 0 ? { ...body, held: Object.fromEntries(digests) } : body;
  const reply = await post(path, asked);
  const lists = names.map((name): [string, Held | undefined] => {
    if (reply[name] === undefined) return [name, known[name]];
    const text = JSON.stringify(reply[name]);
    return [name, { text, digest: digestOf(text) }];
  });
  pages.delete(key);
  pages.set(key, Object.fromEntries(lists));
  for (const old of pages.keys()) if (pages.size > MOST) pages.delete(old);
  const left = lists.filter(([name, held]) => held && !(name in reply));
  return { ...reply, ...Object.fromEntries(left.map(([name, held]) => [name, JSON.parse(held!.text)])) };
}

/** The account leaves this phone. */
export function forgetPages(token: string): void {
  for (const key of pages.keys()) if (key.startsWith(`${token} `)) pages.delete(key);
}
