import { beforeEach, expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({
  stored: null as string | null,
  files: new Set<string>(),
  read: Promise.resolve() as Promise<void>,
}));
vi.mock('#/platform/kv', () => ({
  get: () => phone.read.then(() => phone.stored),
  set: async (_: string, text: string) => void (phone.stored = text),
}));
vi.mock('#/platform/files', () => ({
  keepDocument: async (_: string, name: string) => {
    phone.files.add(`doc:${name}`);
    return `doc:${name}`;
  },
  deleteDocument: async (address: string) => void phone.files.delete(address),
}));

const PLACE = { tx: 0, ty: 0, s: 1, r: 0 };
const photo = (uri: string) => ({ uri, w: 100, h: 200 });
const load = async () => {
  vi.resetModules();
  return import('./chatPhotos');
};
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

beforeEach(() => {
  phone.stored = null;
  phone.files.clear();
  phone.read = Promise.resolve();
});

test('a photo set or taken off before the stored ones are read loses none of them', async () => {
  const kept = { ...photo('doc:chatbg_a'), ...PLACE };
  phone.stored = JSON.stringify({ 'dm:ann': kept, 'dm:ben': kept });
  let open = () => {};
  phone.read = new Promise((resolve) => (open = resolve));
  const photos = await load();
  void photos.setChatPhoto('dm:cleo', photo('picked'), PLACE);
  void photos.setChatPhoto('dm:ben', photo('picked'), PLACE);
  photos.clearChatPhoto('dm:ben');
  await settled();
  expect(JSON.parse(phone.stored ?? '')).toHaveProperty(['dm:ben']);
  open();
  await settled();
  expect(Object.keys(JSON.parse(phone.stored ?? '')).sort()).toEqual(['dm:ann', 'dm:cleo']);
  expect(photos.getChatPhoto('dm:ann')).toEqual(kept);
});

test('placing a photo anew keeps its file; another one takes the old file along', async () => {
  const photos = await load();
  await settled();
  await photos.setChatPhoto('g:1', photo('picked'), PLACE);
  const first = photos.getChatPhoto('g:1');
  expect([...phone.files]).toEqual([first?.uri]);
  await photos.setChatPhoto('g:1', photo(first?.uri ?? ''), { ...PLACE, s: 2 });
  expect(photos.getChatPhoto('g:1')).toEqual({ ...first, s: 2 });
  await settled();
  await photos.setChatPhoto('g:1', photo('other'), PLACE);
  expect([...phone.files]).toEqual([photos.getChatPhoto('g:1')?.uri]);
  photos.clearChatPhoto('g:1');
  expect(phone.files.size).toBe(0);
  expect(photos.getChatPhoto('g:1')).toBeNull();
});

test('a photo taken off while it is copied leaves no copy behind', async () => {
  const photos = await load();
  await settled();
  const copying = photos.setChatPhoto('dm:ann', photo('picked'), PLACE);
  photos.clearChatPhoto('dm:ann');
  await copying;
  expect(photos.getChatPhoto('dm:ann')).toBeNull();
  expect(phone.files.size).toBe(0);
});

test('a photo placed anew while it is copied keeps its copy, in the new place', async () => {
  const photos = await load();
  await settled();
  const copying = photos.setChatPhoto('dm:ann', photo('picked'), PLACE);
  await photos.setChatPhoto('dm:ann', photo('picked'), { ...PLACE, s: 2 });
  await copying;
  const [copy] = phone.files;
  expect(copy).toBeDefined();
  expect(photos.getChatPhoto('dm:ann')).toMatchObject({ uri: copy, s: 2 });
});

test('of two tabs neither takes the photos of the other one away', async () => {
  const first = await load();
  await settled();
  const second = await load();
  await settled();
  await first.setChatPhoto('dm:ann', photo('one'), PLACE);
  await second.setChatPhoto('dm:ben', photo('two'), PLACE);
  first.clearChatPhoto('g:1');
  await settled();
  expect(Object.keys(JSON.parse(phone.stored ?? '')).sort()).toEqual(['dm:ann', 'dm:ben']);
});
