import type * as Audio from './audio';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { SoundStatus } from '#/platform/player';
import type { ClipSound } from './clip';

type Listener = (status: Partial<SoundStatus>) => void;

/** A player whose statuses the tests send. */
class FakeSound {
  readonly calls: string[] = [];
  listener: Listener = () => undefined;
  released = false;
  constructor(readonly uri: string) {}
  play = () => void this.calls.push('play');
  pause = () => void this.calls.push('pause');
  seekTo = (seconds: number) => void this.calls.push(`seek ${seconds}`);
  setRate = (rate: number) => void this.calls.push(`rate ${rate}`);
  onStatus = (listener: Listener) => {
    this.listener = listener;
    return () => undefined;
  };
  release = () => {
    this.released = true;
  };
}

const sounds: FakeSound[] = [];
let modeWait: Promise<void>;
vi.mock('#/platform/player', () => ({
  soundAvailable: () => true,
  setAudioMode: () => modeWait,
  createSound: (uri: string) => {
    const sound = new FakeSound(uri);
    sounds.push(sound);
    return sound;
  },
}));
vi.mock('#/platform/recorder', () => ({ askMicPermission: vi.fn(), hasMicPermission: vi.fn() }));

let audio: typeof Audio;
beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetModules();
  sounds.length = 0;
  modeWait = Promise.resolve();
  audio = await import('./audio');
});
afterEach(() => vi.useRealTimers());

async function play(uri: string, options?: Parameters<typeof audio.playUri>[2]) {
  const events: object[] = [];
  const handle = await audio.playUri(uri, (event) => events.push(event), options);
  return { handle, events, sound: sounds.at(-1)! };
}
const settle = () => vi.advanceTimersByTimeAsync(0);

describe('one playback at a time', () => {
  test('a second start tells the first owner once, and only then lets its player go', async () => {
    const first = await play('a');
    const starting = play('b');
    expect(first.events).toEqual([{ interrupted: true }]);
    expect(first.sound.released).toBe(false);
    await starting;
    expect(first.sound).toMatchObject({ released: true, calls: ['play', 'pause'] });
    first.sound.listener({ currentTime: 3 });
    expect(first.events).toHaveLength(1);
  });

  test('a delayed stop is silent at once and told later', async () => {
    const { events, sound } = await play('a');
    audio.stopActivePlayback(450);
    expect(sound.calls).toContain('pause');
    await vi.advanceTimersByTimeAsync(449);
    expect(events).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(events).toEqual([{ interrupted: true }]);
  });

  test('an owner that has stopped its sound, or seen it end, hears no more of it', async () => {
    const stopped = await play('a');
    audio.stopActivePlayback(450);
    await stopped.handle.stop();
    await vi.advanceTimersByTimeAsync(450);
    expect(stopped.events).toEqual([]);

    const events: object[] = [];
    await audio.playUri('b', (event) => {
      events.push(event);
      if (event.didJustFinish) void audio.playUri('c');
    });
    sounds.at(-1)!.listener({ didJustFinish: true });
    await settle();
    expect(events).toEqual([{ didJustFinish: true }]);
    expect(sounds.at(-1)).toMatchObject({ uri: 'c', released: false });
  });

  test('a sound that ends or stands still while it is being stopped stays silent', async () => {
    const { sound } = await play('round', { loop: () => true });
    audio.stopActivePlayback(450);
    sound.listener({ didJustFinish: true });
    expect(sound.calls.filter((call) => call === 'play')).toHaveLength(1);

    await play('a');
    await vi.advanceTimersByTimeAsync(4_800);
    audio.stopActivePlayback(450);
    await vi.advanceTimersByTimeAsync(450);
    expect(sounds.at(-1)!.calls).not.toContain('play');
  });

  test('a start that still waits for the audio mode gives up when a stop comes', async () => {
    let apply = () => undefined as void;
    modeWait = new Promise((resolve) => (apply = resolve));
    const waiting = play('a');
    audio.stopActivePlayback();
    apply();
    const { handle, events } = await waiting;
    expect(handle.inert).toBe(true);
    expect([events, sounds]).toEqual([[], []]);
  });

  test('a voice message whose file comes after a recording or a call has silenced the app stays silent', async () => {
    const { createRowPlayer } = await import('./rowPlayer');
    let arrive = (_sound: ClipSound) => {};
    createRowPlayer().toggle('row', () => new Promise((resolve) => (arrive = resolve)));
    audio.stopActivePlayback();
    arrive({ uri: 'a', seconds: 10 });
    await settle();
    expect(sounds).toEqual([]);
  });

  test('a covered reel starts nothing and disturbs nothing', async () => {
    audio.setFeedSuspended(true);
    const note = await play('note');
    const reel = await play('reel', { owner: 'feed' });
    expect(reel.handle.blocked).toBe(true);
    expect(note.events).toEqual([]);
  });
});

describe('a playback keeps itself going', () => {
  test('a start position is asked for until the player has it', async () => {
    const { sound } = await play('a', { startAt: 30 });
    sound.listener({ currentTime: 0 });
    sound.listener({ currentTime: 29.7 });
    sound.listener({ currentTime: 29.8 });
    expect(sound.calls).toEqual(['seek 30', 'play', 'seek 30']);
  });

  test('a player that stops moving is replaced where it stood', async () => {
    const { sound } = await play('a', { rate: 2 });
    sound.listener({ currentTime: 12 });
    await vi.advanceTimersByTimeAsync(2_900);
    expect(sound.released).toBe(true);
    expect(sounds.at(-1)!.calls).toEqual(['rate 2', 'seek 12', 'play']);
  });

  test('a player that rested while the app was away goes on', async () => {
    const { sound } = await play('a');
    sound.listener({ currentTime: 12 });
    vi.setSystemTime(Date.now() + 60_000);
    await vi.advanceTimersByTimeAsync(1_400);
    expect(sound.released).toBe(false);
    await vi.advanceTimersByTimeAsync(2_100);
    expect(sound.released).toBe(true);
  });

  test('one that the phone has paused, as for a call, leaves it the sound until the phone lets it go on', async () => {
    const { events, sound } = await play('a');
    const sounding = { playing: true, isLoaded: true, isBuffering: false, didJustFinish: false };
    const held = { ...sounding, playing: false };
    // It gets ready, and is then told to play.
    sound.listener({ ...held, currentTime: 0 });
    sound.listener({ ...sounding, currentTime: 12 });
    sound.listener({ ...held, currentTime: 12 });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(sounds).toHaveLength(1);
    expect(sound.calls).toEqual(['play']);
    sound.listener({ ...sounding, currentTime: 12.1 });
    expect(events.map((event) => 'held' in event)).toEqual([false, false, true, false]);

    // It waits for more of its file: that is a stall.
    sound.listener({ ...held, currentTime: 12.1, isLoaded: false, isBuffering: true });
    await vi.advanceTimersByTimeAsync(2_900);
    expect(sounds.at(-1)!.calls).toEqual(['seek 12.1', 'play']);
  });

  test('a source that never plays is tried three times, then now and then', async () => {
    await play('a');
    const triesAfter = async (ms: number) => {
      await vi.advanceTimersByTimeAsync(ms);
      return sounds.length - 1;
    };
    expect([await triesAfter(4_900), await triesAfter(4_900), await triesAfter(4_900)]).toEqual([1, 2, 3]);
    expect(await triesAfter(8_300)).toBe(3);
    expect(await triesAfter(100)).toBe(4);
  });

  test('at its end it asks whether to go on', async () => {
    const again = vi.fn().mockReturnValueOnce(true).mockReturnValueOnce(false);
    const { events, sound } = await play('a', { loop: again });
    sound.listener({ currentTime: 9, didJustFinish: true });
    sound.listener({ currentTime: 9, didJustFinish: true });
    expect(events).toMatchObject([{ didLoop: true, didJustFinish: false }, { didJustFinish: true }]);
    expect(sound.released).toBe(true);
  });
});

test('the last four prepared sounds are kept, and serve the next start of their address', async () => {
  for (const uri of ['a', 'b', 'c', 'd', 'a', 'e']) audio.preloadUri(uri);
  expect(['a', 'b', 'c', 'd', 'e'].filter(audio.isWarm)).toEqual(['a', 'c', 'd', 'e']);
  const made = sounds.length;
  await play('a');
  await settle();
  expect(sounds).toHaveLength(made);
  expect(audio.isWarm('a')).toBe(false);
});

test('a prepared sound that could not load is made anew', async () => {
  audio.preloadUri('a');
  sounds[0]!.listener({ error: 'No network' });
  expect(audio.isWarm('a')).toBe(false);
  const { sound } = await play('a');
  expect(sound).not.toBe(sounds[0]);
});

test.each([
  [65_400, '1:05'],
  [3_725_000, '62:05'],
  [59_500, '1:00'],
  [-5_000, '0:00'],
  [NaN, '0:00'],
])('%d ms read %s', (ms, text) => expect(audio.fmtMs(ms)).toBe(text));
