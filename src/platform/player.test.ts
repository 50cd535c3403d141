import { expect, onTestFinished, test, vi } from 'vitest';
import type * as Player from './player';

interface NativePlayer {
  playing: boolean;
  /** The package lets it go on when the app comes to the front. */
  known: boolean;
  tell: (status: { playing: boolean }) => void;
}

/** A phone whose headphones can be pulled out. */
const phone = vi.hoisted(() => ({
  activity: 'active',
  pullOut: new Set<() => void>(),
  players: [] as NativePlayer[],
}));
vi.mock('./appState', () => ({ activity: () => phone.activity }));
vi.mock('react-native', () => ({
  NativeModules: { KivoSound: { start: () => undefined } },
  DeviceEventEmitter: {
    addListener(_name: string, listener: () => void) {
      phone.pullOut.add(listener);
      return { remove: () => phone.pullOut.delete(listener) };
    },
  },
}));
vi.mock('./audioModule', () => ({
  audioModule: () => ({
    createAudioPlayer() {
      const player = {
        playing: false,
        isLoaded: true,
        known: true,
        tell: (_status: { playing: boolean }) => {},
        addListener(_name: string, listener: NativePlayer['tell']) {
          player.tell = listener;
          return { remove: () => undefined };
        },
        play: () => void (player.playing = true),
        pause: () => void (player.playing = false),
        remove: () => void (player.known = false),
        release: () => undefined,
      };
      phone.players.push(player);
      return player;
    },
  }),
}));

const { createSound } = await vi.importActual<typeof Player>('./player.ts');

test('a sound stops before the loudspeaker takes over from headphones that are pulled out', () => {
  const [first, second] = [createSound('a'), createSound('b')];
  first.play();
  second.play();
  first.release();
  phone.pullOut.forEach((listener) => listener());
  expect(phone.players.map(({ playing }) => playing)).toEqual([false, false]);
  second.play();
  expect(phone.players[1]!.playing).toBe(true);
  second.release();
  expect(phone.pullOut.size).toBe(0);
});

test.each([
  ['while the app is in front, as for a call, waits for its listener', 'active', false],
  ['because the app has left the front goes on when it is back', 'background', true],
])('a sound that the phone pauses %s', async (_, activity, goesOn) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sound = createSound('a');
  sound.onStatus(() => undefined);
  const player = phone.players.at(-1)!;
  player.tell({ playing: false });
  await vi.advanceTimersByTimeAsync(1_000);
  expect(player.known).toBe(true);
  player.tell({ playing: true });
  player.tell({ playing: false });
  phone.activity = activity;
  await vi.advanceTimersByTimeAsync(1_000);
  expect(player.known).toBe(goesOn);
  sound.release();
});
