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
  /** What was begun before and hasn't been shown again yet, or lies in another tab. */
  earlier?: Begun;
}

const keyOf = (kind: Kind, owner: string) => `kivo.begun${kind}.v1.${owner}`;
const page = PAGE_HEADER['X-Page'];

/** By key: the composer that was opened last. An earlier one is closed, though it may still wait for another tab. */
const newest = new Map<string, object>();

/** What is given up while it is still being stored goes after that. */
const inTurn = createQueue();

/**
 * Takes the place of what this page has stored or shown. A file is copied once, and never over one that is still needed.
 */
export function keepBegun(kind: Kind, owner: string, made: object): void {
  const key = keyOf(kind, owner);
  inTurn(async () => {
    const before = allFiles(await read(key));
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
    await change(key, (begun) => ({ ...made, files, page, earlier: withoutOwn(begun) }), files);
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
  await onceGone(left.page, () =>
    inTurn(async () => {
      if (newest.get(key) !== show) return;
      const made = await find<Made>(key, left.page);
      if (!made || !(await show(made))) return;
      await changeText(key, (stored) => stored && JSON.stringify({ ...parse(stored), page }));
    }),
  );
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
    files: _files,
    earlier: _earlier,
    ...made
  } = JSON.parse(text, (name, value: unknown) => (name === 'uri' ? found.get(value) : value)) as Begun;
  await changeText(key, () => JSON.stringify({ ...made, files, page: from, earlier: begun.earlier }));
  return made as Made;
}

/** It is being shared, or its author has given it up. What this page hasn't shown them stays. */
export function dropBegun(kind: Kind, owner: string): void {
  inTurn(() => change(keyOf(kind, owner), withoutOwn)).catch(() => undefined);
}

/** Whether something would be lost if the account left this phone. A browser can't keep every file. */
export async function hasBegun(owner: string): Promise<boolean> {
  const begun = await Promise.all(KINDS.map((kind) => read(keyOf(kind, owner))));
  return begun.some((it) => {
    const places = Object.values(allFiles(it));
    return it && (places.length === 0 || places.some(Boolean));
  });
}

/** The account leaves this phone. */
export async function forgetBegun(owner: string): Promise<void> {
  await Promise.allSettled(KINDS.map((kind) => inTurn(() => change(keyOf(kind, owner), () => undefined))));
}

/** Drops the files that nothing needs any more, of `copied` ones, too: a full store has kept what was there before. */
async function change(
  key: string,
  next: (begun: Begun | null) => Begun | undefined,
  copied: Record<string, string> = {},
): Promise<void> {
  const places = Object.values({ ...allFiles(await read(key)), ...copied });
  await changeText(key, (text) => JSON.stringify(next(parse(text))) ?? null).catch(() => undefined);
  const needed = Object.values(allFiles(await read(key)));
  for (const place of places) if (place && !needed.includes(place)) await dropPicked(place);
}

function withoutOwn(begun: Begun | null | undefined): Begun | undefined {
  if (!begun) return undefined;
  const earlier = withoutOwn(begun.earlier);
  return begun.page === page ? earlier : { ...begun, earlier };
}

const parse = (text: string | null) => JSON.parse(text ?? 'null') as Begun | null;
const read = async (key: string) => parse(await readText(key));

function filesOf({ files, uri }: Begun): Record<string, string> {
  return files ?? (uri ? { [uri]: uri } : {});
}

const allFiles = (begun: Begun | null | undefined): Record<string, string> =>
  begun ? { ...allFiles(begun.earlier), ...filesOf(begun) } : {};

function filesIn(made: object): string[] {
  const files = new Set<string>();
  JSON.stringify(made, (name, value: unknown) => {
    if (name === 'uri' && typeof value === 'string') files.add(value);
    return value;
  });
  return [...files];
}
