// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { UserNote } from '#/contract/notes';
import { accountInForce, tokenInForce } from '#/lib/accountInForce';
import { NoAnswer } from '#/lib/insist';
import { leadElsewhere } from '#/lib/overlayCount';
import { forgetNotes } from '#/lib/posting/sharedNotes';
import { createStore } from '#/lib/store';
import { useNoteDraft, type NoteDraft } from './useNoteDraft';

/** The note on the server, which takes none that was taken back. Each answer comes when the test says so. */
const server = vi.hoisted(() => ({
  note: null as string | null,
  noteId: undefined as string | undefined,
  takenBack: new Set<string>(),
  cleared: [] as unknown[],
  isGone: false,
  answers: [] as (() => void)[],
  uploads: [] as (() => void)[],
}));
const toast = vi.hoisted(() => vi.fn());
vi.mock('#/social', () => ({
  social: {
    async noteSet(_: string, { text, media_id, client_id }: Record<string, string>) {
      if (server.takenBack.has(client_id!)) throw new Error('You took that back');
      server.note = text ?? media_id ?? null;
      server.noteId = client_id;
      await new Promise<void>((answer) => server.answers.push(answer));
      if (server.isGone) throw new NoAnswer('offline');
    },
    async noteClear(_: string, ...meant: unknown[]) {
      server.cleared.push(meant);
      if (server.isGone) throw new NoAnswer('offline');
    },
    takeBack: async (_: string, id: string) => void server.takenBack.add(id),
  },
}));
vi.mock('#/media', () => ({
  uploadMedia: () => new Promise((answer) => server.uploads.push(() => answer({ media_id: 'a voice' }))),
}));
vi.mock('#/lib/toastBus', () => ({ showToast: toast }));
const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));
vi.mock('#/platform/recorder', () => ({ dropTake: vi.fn() }));
const TAKE = { phase: 'take', seconds: 2, message: '', take: { uri: 'a' } };
const recorded = createStore(TAKE);
vi.mock('#/lib/voice/useTake', () => ({
  useTake: () => ({
    state: recorded,
    handOver: () => null,
    release() {},
  }),
}));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let root: Root | null = null;
const note = {} as { now: NoteDraft };
const onClose = vi.fn();

function Composer({ current, tell }: { current: UserNote | null; tell: (now: NoteDraft) => void }) {
  tell(useNoteDraft({ open: true, token: 'ann', current, onClose, onSaved() {} }));
  return null;
}
async function open(current: UserNote | null = null) {
  root = createRoot(document.createElement('div'));
  await load(current);
}
/** The list of notes has been loaded. */
const load = (current: UserNote | null) =>
  act(async () => root?.render(<Composer current={current} tell={(now) => (note.now = now)} />));
async function close() {
  await act(async () => root?.unmount());
  root = null;
}
async function write(text: string) {
  await act(async () => note.now.change({ mode: 'text', text }));
  await act(async () => note.now.save());
}
const answer = () => act(async () => server.answers.shift()?.());

beforeEach(() => {
  accountInForce.set('ann');
  tokenInForce.set('ann');
  recorded.set(TAKE);
  Object.assign(server, { note: null, answers: [], uploads: [], cleared: [], isGone: false });
  onClose.mockReset();
  toast.mockReset();
});
afterEach(close);

test('a voice that is still uploaded when its composer has closed never replaces what was shared since', async () => {
  await open();
  await act(async () => note.now.change({ mode: 'voice' }));
  await act(async () => note.now.save());
  await close();
  await open();
  await write('newer');
  await vi.waitFor(() => expect(server.note).toBe('newer'));
  await answer();
  await act(async () => server.uploads.shift()?.());
  expect(server.note).toBe('newer');
  expect(toast).not.toHaveBeenCalled();
});

test('a voice that is still uploaded when its account is logged out is neither shared nor missed', async () => {
  await open();
  await act(async () => note.now.change({ mode: 'voice' }));
  await act(async () => note.now.save());
  await close();
  forgetNotes('ann');
  await act(async () => server.uploads.shift()?.());
  expect(server.note).toBeNull();
  expect(toast).not.toHaveBeenCalled();
});

test.each([
  ['before', 'a banner led away from it', false, true],
  ['after', 'a banner led away from it', true, true],
  ['before', 'its author closed it', false, false],
  ['after', 'its author closed it', true, false],
])(
  'a note that is saved %s its composer is open again, as %s, is no draft there',
  async (_, __, isLate, isLed) => {
    await open();
    await write('hello');
    if (isLed) await act(async () => leadElsewhere());
    await close();
    onClose.mockReset();
    if (!isLate) await answer();
    await open();
    if (isLate) {
      expect([note.now.draft.text, note.now.busy]).toEqual(['hello', true]);
      await answer();
      expect(onClose).toHaveBeenCalledOnce();
      await close();
      await open();
    }
    expect([note.now.draft.text, note.now.busy]).toEqual(['', false]);
  },
);

test.each([
  ['this', false],
  ['an earlier', true],
])(
  'what is written while %s opening still shares a note stays when that one is saved',
  async (_, isLater) => {
    await open();
    await write('hello');
    if (isLater) {
      await close();
      onClose.mockReset();
      await open();
    }
    await act(async () => note.now.write('hello again'));
    expect(note.now.busy).toBe(false);
    await answer();
    expect(onClose).not.toHaveBeenCalled();
    expect(note.now.draft.text).toBe('hello again');
  },
);

test.each(['text', 'voice'] as const)(
  "a %s note that can't be shared after its author closed the composer is there at the next opening",
  async (mode) => {
    await open();
    await act(async () => note.now.change({ mode, text: 'hello' }));
    await act(async () => note.now.save());
    await close();
    await act(async () => server.uploads.shift()?.());
    server.isGone = true;
    await answer();
    expect(toast).toHaveBeenCalledWith('Could not save your note');
    await open();
    expect(note.now.draft).toMatchObject({ mode, text: 'hello', request: null });
    // The server may have taken it, although its author was told otherwise.
    expect(server.takenBack).toContain(server.noteId);
    // Closed once more, it is given up.
    await close();
    await open();
    expect(note.now.draft.text).toBe('');
  },
);

test('a note that fails once its composer is open again can be shared from there, and the next one begins anew', async () => {
  await open();
  await write('hello');
  await close();
  await open();
  server.isGone = true;
  await answer();
  server.isGone = false;
  expect(note.now.draft).toMatchObject({ text: 'hello', request: null });
  await act(async () => note.now.save());
  await answer();
  expect(onClose).toHaveBeenCalledOnce();
  await close();
  await open();
  expect(note.now.draft).toMatchObject({ text: '', isDone: false });
});

test('the note that is deleted is the one on show, or what was shared here since', async () => {
  const old = { id: 'n1', kind: 'text', text: 'old' } as UserNote;
  await open(old);
  await write('new');
  await vi.waitFor(() => expect(server.note).toBe('new'));
  await answer();
  await close();
  await open(old);
  await act(async () => note.now.remove());
  await vi.waitFor(() => expect(server.cleared).toEqual([[old, server.noteId]]));
});

test('a note that came from another phone since the composer opened is never the one that is deleted', async () => {
  const [old, newer] = ['old', 'newer'].map((id) => ({ id, kind: 'text', text: id }) as UserNote);
  await open(old);
  await load(newer!);
  server.isGone = true;
  await act(async () => note.now.remove());
  await vi.waitFor(() => expect(note.now.message).not.toBe(''));
  server.isGone = false;
  await act(async () => note.now.remove());
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(server.cleared).toEqual([
    [old, server.noteId],
    [old, server.noteId],
  ]);
});

test('why a note was not shared gives way to what a recording has to say', async () => {
  await open();
  // Refused, as if its author had taken it back on another phone.
  server.takenBack.has = () => true;
  onTestFinished(() => void Reflect.deleteProperty(server.takenBack, 'has'));
  await write('old');
  await vi.waitFor(() => expect(note.now.message).toBe('You took that back'));
  await act(async () => recorded.set({ ...TAKE, phase: 'starting' }));
  await act(async () => recorded.set({ ...TAKE, phase: 'empty', message: 'Microphone access is off' }));
  expect(note.now.message).toBe('Microphone access is off');
});
