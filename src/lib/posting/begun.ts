import { dropPicked, findPicked, keepPicked } from '#/platform/files';
import { onceGone } from '#/platform/otherTabs';
import { changeText, readText } from '../keepText';
import { PAGE_HEADER } from '../pageName';
import { createQueue } from '../queue';

// What somebody makes and hasn't shared yet. A phone may end the app while they look at another one: then it waits here
// for the next composer of its kind. Each `uri` in it is a file.

const KINDS = ['Voice', 'Moment', 'Story'] as const;
type Kind = (typeof KINDS)[number];

interface Begun {
  /** The page, or run of the app, that has it in memory, too. */
  page: string;
  /** Where each file lies for a later run. */
  files?: Record<string, string>;
  /** Of a voice that an older version has kept. */
  uri?: string;
}

const keyOf = (kind: Kind, owner: string) => `kivo.begun${kind}.v1.${owner}`;
const page = PAGE_HEADER['X-Page'];

/** Those that this run has stored or taken up. */
const own = new Set<string>();

/** By key: the composer that was opened last. An earlier one is closed, though it may still wait for another tab. */
const newest = new Map<string, object>();

/** What is given up while it is still being stored goes after that. */
const inTurn = createQueue();

/** Takes the place of what was begun before. A file is copied once, and never over one that is still needed. */
export function keepBegun(kind: Kind, owner: string, made: object): void {
  const key = keyOf(kind, owner);
  own.add(key);
  inTurn(async () => {
    const before = filesOf(await read(key));
    const files: Record<string, string> = {};
    const freeName = () => {
      const taken = Object.values({ ...before, ...files });
      for (let number = 0; ; number += 1) {
        const name = `begun${kind}${number}_${owner}`;
        if (!taken.some((place) => place.endsWith(name))) return name;
      }
    };
    for (const uri of filesIn(made))
      files[uri] = before[uri] || (await keepPicked(uri, freeName()).catch(() => ''));
    await changeText(key, () => JSON.stringify({ ...made, files, page })).catch(() => undefined);
    // A full store has kept what was there before.
    const needed = Object.values(filesOf(await read(key)));
    const places = Object.values({ ...before, ...files });
    await dropFiles(places.filter((place) => !needed.includes(place)));
  }).catch(() => undefined);
}

/** Changes a part without files of what this page has stored, at once. */
export function changeBegun(kind: Kind, owner: string, changes: object): void {
  inTurn(() =>
    changeText(keyOf(kind, owner), (text) => {
      const begun = parse(text);
      // Another tab may have stored its own since.
      return begun?.page === page ? JSON.stringify({ ...begun, ...changes }) : text;
    }),
  ).catch(() => undefined);
}

/**
 * Hands over what an earlier run of the app has left, and what another tab has once that is gone. A file that is gone
 * has no `uri` any more. `show` answers whether it is on show now; otherwise it goes on waiting.
 */
export async function takeUpBegun<Made>(
  kind: Kind,
  owner: string,
  show: (made: Made) => boolean | Promise<boolean>,
): Promise<void> {
  const key = keyOf(kind, owner);
  newest.set(key, show);
  const left = await inTurn(() => read(key));
  if (!left) return;
  await onceGone(left.page, async () => {
    if (newest.get(key) !== show) return;
    const made = await inTurn(() => find<Made>(key, left.page));
    if (!made || !(await show(made))) return;
    own.add(key);
    await changeText(key, (stored) => stored && JSON.stringify({ ...parse(stored), page }));
  });
}

/** Null when the other tab has shared it before it went, or a third one has it. */
async function find<Made>(key: string, from: string): Promise<Made | null> {
  const text = await readText(key);
  const begun = parse(text);
  if (text === null || begun?.page !== from) return null;
  const found = new Map<unknown, string>();
  const files: Record<string, string> = {};
  for (const [uri, place] of Object.entries(filesOf(begun))) {
    const address = await findPicked(place).catch(() => null);
    if (!address) continue;
    found.set(uri, address);
    files[address] = place;
  }
  const {
    page: _page,
    files: _before,
    ...made
  } = JSON.parse(text, (name, value: unknown) => (name === 'uri' ? found.get(value) : value)) as Begun;
  await changeText(key, () => JSON.stringify({ ...made, files, page: from }));
  return made as Made;
}

/** It is being shared, or its author has given it up. What this run hasn't shown them stays. */
export function dropBegun(kind: Kind, owner: string): void {
  if (own.delete(keyOf(kind, owner))) void remove(keyOf(kind, owner));
}

/** Whether something would be lost if the account left this phone. */
export async function hasBegun(owner: string): Promise<boolean> {
  const begun = await Promise.all(KINDS.map((kind) => read(keyOf(kind, owner))));
  return begun.some(Boolean);
}

/** The account leaves this phone. */
export async function forgetBegun(owner: string): Promise<void> {
  await Promise.all(KINDS.map((kind) => remove(keyOf(kind, owner))));
}

function remove(key: string): Promise<void> {
  return inTurn(async () => {
    const places = Object.values(filesOf(await read(key)));
    await changeText(key, () => null);
    await dropFiles(places);
  }).catch(() => undefined);
}

const parse = (text: string | null) => JSON.parse(text ?? 'null') as Begun | null;
const read = async (key: string) => parse(await readText(key));

function filesOf(begun: Begun | null): Record<string, string> {
  return begun?.files ?? (begun?.uri ? { [begun.uri]: begun.uri } : {});
}

async function dropFiles(places: readonly string[]): Promise<void> {
  for (const place of places) if (place) await dropPicked(place);
}

function filesIn(made: object): string[] {
  const files = new Set<string>();
  JSON.stringify(made, (name, value: unknown) => {
    if (name === 'uri' && typeof value === 'string') files.add(value);
    return value;
  });
  return [...files];
}
