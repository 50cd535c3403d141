// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NoAnswer, TakenBack } from './insist';
import { leadElsewhere } from './overlayCount';
import { endSession } from './sessionEnd';
import { areDraftsLeft, isBusy } from './unsavedWork';
import { forgetWords, useWriting } from './useWriting';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let root: Root | null = null;
type Now = ReturnType<typeof useWriting<string>>;
const field = {} as { now: Now };
/** Each test writes about something else. */
let about = '';
const heard = vi.fn<(words: string) => boolean>();

function Field({ tell }: { tell: (now: Now) => void }) {
  tell(useWriting<string>(true, about, '', heard));
  return null;
}
async function open() {
  root = createRoot(document.createElement('div'));
  await act(async () => root?.render(<Field tell={(now) => (field.now = now)} />));
}
async function close() {
  await act(async () => root?.unmount());
  root = null;
}
async function followBanner() {
  await act(async () => leadElsewhere());
  await close();
}
const write = (text: string) => act(async () => field.now[1](text));

/** What the server hears, with the ids numbered in their order. Its answers are lost as long as the test says so. */
let isLost = true;
let calls: string[] = [];
const ids: string[] = [];
async function send() {
  const [text, , writing] = field.now;
  const say =
    (what: string) =>
    async (id = '') => {
      if (id && !ids.includes(id)) ids.push(id);
      calls.push(`${what} ${text}${id && ` as ${ids.indexOf(id)}`}`);
      if (isLost) throw new NoAnswer('offline');
    };
  await writing.send(text, say('new'), () => say('now')()).catch(() => undefined);
}

beforeEach(({ task }) => {
  about = task.name;
  isLost = true;
  calls = [];
  ids.length = 0;
  heard.mockReset().mockReturnValue(false);
});
afterEach(close);

test('words go on after a banner led away, and are given up by closing', async () => {
  await open();
  await write('half');
  await followBanner();
  await open();
  expect(field.now[0]).toBe('half');
  expect(heard).not.toHaveBeenCalled();
  await close();
  expect(heard).toHaveBeenCalledExactlyOnceWith('half');
  // A send that fails late puts them back.
  field.now[1]('half again');
  expect(heard).toHaveBeenLastCalledWith('half again');
  await open();
  expect(field.now[0]).toBe('');
});

test('words that are kept when their author closes the page are given up once nothing holds them', async () => {
  heard.mockImplementation((words) => words === 'on its way');
  await open();
  await write('on its way');
  await close();
  await open();
  expect(field.now[0]).toBe('on its way');
  await close();
  field.now[1]('failed');
  await open();
  expect(field.now[0]).toBe('');
});

test('words keep the app from being loaded anew while they are on show and while they wait, until they are given up', async () => {
  const held = () => [isBusy(), areDraftsLeft()];
  await open();
  expect(held()).toEqual([false, false]);
  await write('half');
  expect(held()).toEqual([true, false]);
  await followBanner();
  expect(held()).toEqual([false, true]);
  // Perhaps nobody opens the page again.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 25 * 3_600_000);
  expect(held()).toEqual([false, false]);
  clock.mockRestore();
  await open();
  expect(held()).toEqual([true, false]);
  await act(async () => field.now[2].setAside());
  await close();
  expect(held()).toEqual([false, false]);
  await open();
  expect(field.now[0]).toBe('half');
});

test('a form keeps the app from being loaded anew only while it says something else than at first', async () => {
  const photo = new Blob();
  const first = { name: '', topics: ['a'], photo: null as Blob | null };
  const changes: [Partial<typeof first>, boolean][] = [
    [{ name: 'Tea' }, true],
    [{ name: ' \u200b' }, false],
    [{ topics: [] }, true],
    [{ topics: ['a'] }, false],
    [{ photo }, true],
  ];
  const form = {} as { write: (next: typeof first) => void };
  function Form({ tell }: { tell: (write: typeof form.write) => void }) {
    tell(useWriting(true, about, () => ({ ...first }))[1]);
    return null;
  }
  root = createRoot(document.createElement('div'));
  await act(async () => root?.render(<Form tell={(write) => (form.write = write)} />));
  for (const [change, isHeld] of changes) {
    await act(async () => form.write({ ...first, ...change }));
    expect([change, isBusy()]).toEqual([change, isHeld]);
  }
  await act(async () => form.write({ ...first }));
  await followBanner();
  expect(areDraftsLeft()).toBe(false);
});

test('words of a session that has ended are gone, also from a page that closes after it', async () => {
  for (const isOpen of [false, true]) {
    about = `reply token${Number(isOpen)}`;
    await open();
    await write('half');
    if (!isOpen) await followBanner();
    endSession(`token${Number(isOpen)}`);
    forgetWords();
    if (isOpen) await followBanner();
    expect(areDraftsLeft()).toBe(false);
  }
});

test('words that come back after a banner led away are there at the next opening', async () => {
  await open();
  await followBanner();
  field.now[1]('failed');
  await open();
  expect(field.now[0]).toBe('failed');
});

test('what was sent without an answer goes out again as the same, corrected as well, also at the next opening', async () => {
  await open();
  await write('helo');
  await send();
  await followBanner();
  await open();
  await send();
  await write('hello');
  await send();
  isLost = false;
  await send();
  expect(calls).toEqual(['new helo as 0', 'new helo as 0', 'new hello as 0', 'new hello as 0', 'now hello']);
});

test('what had arrived and was deleted since is made anew when it is written again', async () => {
  await open();
  await write('tea');
  await send();
  await close();
  await open();
  const made = field.now[2].send('tea', async (id) => {
    if (ids.includes(id)) throw new TakenBack('You took that back');
    return id;
  });
  expect(ids).not.toContain(await made);
});

test('what is written after earlier words have arrived is something else, also in the same opening', async () => {
  isLost = false;
  await open();
  await write('one');
  await send();
  field.now[2].drop();
  await write('two');
  await send();
  expect(calls).toEqual(['new one as 0', 'new two as 1']);
});

test('after an answer, or after earlier words were given up, new words are sent under a new id', async () => {
  await open();
  await write('one');
  await send();
  await close();
  await open();
  await write('two');
  await send();
  await close();
  await open();
  await write('two');
  isLost = false;
  await send();
  await close();
  await open();
  await write('two');
  await send();
  expect(calls).toEqual(['new one as 0', 'new two as 1', 'new two as 1', 'new two as 2']);
});

test('what is being sent when its author closes the page is there at the next opening if that fails, and only then', async () => {
  await open();
  await write('Tea');
  const answers: ((isThere: boolean) => void)[] = [];
  const sendLate = () =>
    void field.now[2].send('Tea', () => new Promise<boolean>((answer) => answers.push(answer)));
  const answer = (isThere: boolean) => act(async () => answers.pop()?.(isThere));
  sendLate();
  await close();
  await answer(false);
  await open();
  expect(field.now[0]).toBe('Tea');
  sendLate();
  await close();
  await open();
  await answer(true);
  expect(field.now[0]).toBe('');
  await write('Tea');
  sendLate();
  await close();
  await answer(true);
  await open();
  expect(field.now[0]).toBe('');
});
