// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { placeAt, roamPath } from './roamPath';
import { steps } from './steps';

// In tests animations jump to their end, unless they are told that this is none.
vi.hoisted(() => (process.env.NODE_ENV = 'development'));
const updates = vi.hoisted(() => ({
  STARTED_AFTER_UPDATE: false,
  applyPendingUpdate: vi.fn(),
  noteIntroGone: vi.fn(),
}));
vi.mock('#/lib/updates/updates', () => updates);

const path = roamPath(400, 800);
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

async function launch() {
  vi.resetModules();
  const [{ createIntro }, startup] = await Promise.all([import('./introRun'), import('#/lib/startup')]);
  const intro = createIntro(path);
  intro.start();
  const done = vi.fn();
  startup.onIntroDone(done);
  const shows = (value: object) => (value as { __getValue(): number }).__getValue();
  return { ...intro, ...startup, done, shows, stageNow: intro.stage.get };
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(updates, { STARTED_AFTER_UPDATE: false });
  updates.applyPendingUpdate.mockReset().mockResolvedValue(undefined);
});
afterEach(() => vi.useRealTimers());

test('the intro leaves once the app stands and no update is found', async () => {
  const intro = await launch();
  intro.follow('checking');
  intro.markAppReady();
  await wait(900);
  expect(intro.done).not.toHaveBeenCalled();
  await wait(350);
  expect(intro.done).toHaveBeenCalledOnce();
  expect(intro.stageNow()).toBe('gone');

  const next = await launch();
  next.follow('ready');
  await wait(20_000);
  expect(next.stageNow()).toBe('still');
  next.markAppReady();
  await wait(250);
  expect(next.stageNow()).toBe('gone');
});

test('while an update downloads the dot roams, comes home, and the logo forms before the update starts', async () => {
  const intro = await launch();
  intro.markAppReady();
  intro.follow('downloading');
  await wait(200);
  expect(intro.stageNow()).toBe('roam');
  expect(intro.shows(intro.values.ring)).toBe(0);
  intro.follow('arrive');
  await wait(450);
  expect(intro.shows(intro.values.homeX)).toBe(0);
  await wait(500);
  const { x, y } = placeAt(path, intro.shows(intro.values.roam));
  expect(intro.shows(intro.values.homeX)).toBeCloseTo(-x);
  expect(intro.shows(intro.values.homeY)).toBeCloseTo(-y);
  expect(updates.applyPendingUpdate).not.toHaveBeenCalled();
  await wait(600);
  expect(intro.shows(intro.values.word)).toBe(1);
  expect(updates.applyPendingUpdate).toHaveBeenCalledOnce();
  // The update could not be started: the app is shown.
  await wait(250);
  expect(intro.stageNow()).toBe('gone');
});

test('a lost download ends the roaming at once', async () => {
  const intro = await launch();
  intro.markAppReady();
  intro.follow('downloading');
  await wait(6000);
  intro.follow('ready');
  await wait(200 + 230 + 250 + 170 + 120);
  expect(intro.stageNow()).toBe('gone');
  expect(updates.applyPendingUpdate).not.toHaveBeenCalled();
});

test('right after an update nothing roams', async () => {
  updates.STARTED_AFTER_UPDATE = true;
  const intro = await launch();
  intro.follow('downloading');
  expect(intro.stageNow()).toBe('still');
});

test('the dot turns at the walls and never leaves the window', () => {
  expect(path.T).toHaveLength(61);
  expect(path.T).toEqual(path.T.toSorted((a, b) => a - b));
  const [xs, ys] = [path.X.map((x) => x + 4.5), path.Y.map((y) => y - 113.45)];
  expect(Math.max(...xs)).toBeCloseTo(188);
  expect(Math.min(...ys)).toBeCloseTo(-388);
  const middle = placeAt(path, (path.T[1]! + path.T[2]!) / 2);
  expect(middle.x).toBeCloseTo((path.X[1]! + path.X[2]!) / 2);
  expect(placeAt(path, 1e9)).toEqual({ x: path.X[60], y: path.Y[60] });
});

test.each([
  [
    { frames: 49, parts: 48 },
    // Where a ring that forms ever more slowly is shortly before its end.
    { 0: 0, 0.5: 24, 0.99: 47, 0.999999: 47, 1: 48 },
  ],
  [
    { frames: 40, parts: 40 },
    { 0: 0, 0.5: 20, 0.974: 38, 0.975: 39, 1: 39 },
  ],
])('frames follow each other in steps', async (frames, expected) => {
  const { Animated } = await import('react-native');
  const shown = Object.keys(expected).map((at) => {
    const frame = new Animated.Value(Number(at)).interpolate(steps(frames, (index) => index));
    return [at, (frame as unknown as { __getValue(): number }).__getValue()];
  });
  expect(Object.fromEntries(shown)).toEqual(expected);
});
