import { beforeEach, expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({
  texts: new Map<string, string>(),
  kept: new Map<string, string>(),
  isEnding: false,
  isFull: false,
  otherTab: Promise.resolve(),
}));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.texts.get(key) ?? null,
  set: async (key: string, text: string) => void (phone.isFull || phone.texts.set(key, text)),
  remove: async (key: string) => void phone.texts.delete(key),
}));
vi.mock('#/platform/otherTabs', () => ({
  onceGone: (_: string, act: () => Promise<void>) => phone.otherTab.then(act),
}));
vi.mock('#/platform/files', () => ({
  keepPicked: async (address: string, name: string) => {
    if (address === 'huge.jpg') throw new Error('A browser keeps no such file');
    phone.kept.set(name, address);
    return phone.isEnding ? new Promise(() => undefined) : name;
  },
  findPicked: async (place: string) => {
    if (!phone.kept.has(place)) throw new Error('That file is gone');
    return `${phone.kept.get(place)} again`;
  },
  dropPicked: async (place: string) => void phone.kept.delete(place),
}));

interface Made {
  caption: string;
  photo?: { uri?: string };
}
const made = (caption: string): Made => ({ caption, photo: { uri: `${caption}.jpg` } });

/** What the next run of the app finds, and its half of the module. */
async function restart() {
  // Whatever was begun before is stored by then.
  await new Promise((resolve) => setTimeout(resolve));
  vi.resetModules();
  const run = await import('./begun');
  const find = async (owner = 'ann', takes = true) => {
    let found: Made | null = null;
    await run.takeUpBegun<Made>('Moment', owner, (left) => {
      found = left;
      return takes;
    });
    return found as Made | null;
  };
  return { ...run, find };
}

beforeEach(() => {
  phone.texts.clear();
  phone.kept.clear();
  phone.isEnding = false;
  phone.isFull = false;
});

test('what was begun waits for its own account, without the files that are gone', async () => {
  (await restart()).keepBegun('Moment', 'ann', made('lake'));
  let run = await restart();
  expect(await run.find('ben')).toBeNull();
  expect(await run.find('ann', false)).toMatchObject({ caption: 'lake', photo: { uri: 'lake.jpg again' } });
  // Its author has begun something else here, and gives that up.
  run.dropBegun('Moment', 'ann');
  run = await restart();
  phone.kept.clear();
  expect(await run.find()).toEqual({ caption: 'lake', photo: {} });
});

test('it is gone once it is shared, given up or its account has left the phone, and its files with it', async () => {
  for (const end of ['dropBegun', 'forgetBegun'] as const) {
    (await restart()).keepBegun('Moment', 'ann', made('lake'));
    let run = await restart();
    await run.find();
    run.keepBegun('Moment', 'ann', made('sea'));
    run = await restart();
    expect([...phone.kept.values()]).toEqual(['sea.jpg']);
    expect(await run.find()).toMatchObject({ caption: 'sea' });
    if (end === 'dropBegun') run.dropBegun('Moment', 'ann');
    else run.forgetBegun('ann');
    run = await restart();
    expect([await run.find(), phone.kept.size, phone.texts.size]).toEqual([null, 0, 0]);
  }
});

test('what its author hasn’t seen again outlasts whatever is begun over it', async () => {
  (await restart()).keepBegun('Moment', 'ann', made('lake'));
  let run = await restart();
  run.keepBegun('Moment', 'ann', made('sea'));
  run.keepBegun('Moment', 'ann', made('hill'));
  run = await restart();
  expect(await run.find()).toEqual({ caption: 'hill', photo: { uri: 'hill.jpg again' } });
  run.dropBegun('Moment', 'ann');
  expect(await run.find()).toEqual({ caption: 'lake', photo: { uri: 'lake.jpg again' } });
  run.keepBegun('Moment', 'ann', made('sea'));
  run.dropBegun('Moment', 'ann');
  run = await restart();
  expect([await run.find(), phone.kept.size, phone.texts.size]).toEqual([null, 0, 0]);
  run.keepBegun('Moment', 'ann', made('lake'));
  run = await restart();
  run.keepBegun('Moment', 'ann', made('sea'));
  await run.forgetBegun('ann');
  expect([phone.kept.size, phone.texts.size]).toEqual([0, 0]);
});

test('something would be lost with the account only where it could be kept', async () => {
  for (const [caption, isThere] of [
    ['huge', false],
    ['lake', true],
  ] as const) {
    (await restart()).keepBegun('Moment', 'ann', made(caption));
    expect(await (await restart()).hasBegun('ann')).toBe(isThere);
  }
});

test('an end while a new photo is being stored leaves the one before', async () => {
  let run = await restart();
  run.keepBegun('Moment', 'ann', made('lake'));
  run = await restart();
  phone.isEnding = true;
  run.keepBegun('Moment', 'ann', made('sea'));
  run = await restart();
  expect(await run.find()).toEqual({ caption: 'lake', photo: { uri: 'lake.jpg again' } });
});

test('of composers that were opened beside another tab, only the last one copies what that leaves', async () => {
  (await restart()).keepBegun('Moment', 'ann', made('lake'));
  const run = await restart();
  let close = () => {};
  phone.otherTab = new Promise((resolve) => (close = resolve));
  const found = [run.find(), run.find()];
  close();
  expect(await Promise.all(found)).toMatchObject([null, { caption: 'lake' }]);
});

test('a full store leaves the one before, and no file that nobody would find', async () => {
  let run = await restart();
  run.keepBegun('Moment', 'ann', made('lake'));
  run = await restart();
  phone.isFull = true;
  run.keepBegun('Moment', 'ann', made('sea'));
  run.keepBegun('Moment', 'ben', made('hill'));
  run = await restart();
  expect([...phone.kept.values()]).toEqual(['lake.jpg']);
  expect(await run.find()).toEqual({ caption: 'lake', photo: { uri: 'lake.jpg again' } });
});

test('a voice that an older version has kept is there, too', async () => {
  const voice = { uri: 'lake.jpg', mimeType: 'audio/mp4', seconds: 9, shape: null, words: 'Hi', page: 'p' };
  phone.kept.set('lake.jpg', 'lake.jpg');
  phone.texts.set('kivo.begunVoice.v1.ann', JSON.stringify(voice));
  await restart();
  const { takeUpBegunVoice } = await import('./begunVoice');
  const show = vi.fn(async () => true);
  await takeUpBegunVoice('ann', show);
  expect(show).toHaveBeenCalledWith({ seconds: 9, shape: null, file: expect.any(Promise) }, 'Hi');
});
