import { expect, test, vi } from 'vitest';
import type * as Player from './player';

/** A phone whose headphones can be pulled out. */
const phone = vi.hoisted(() => ({ pullOut: new Set<() => void>(), players: [] as { playing: boolean }[] }));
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
        play: () => void (player.playing = true),
        pause: () => void (player.playing = false),
        remove: () => undefined,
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
