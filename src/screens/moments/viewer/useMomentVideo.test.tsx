// @vitest-environment happy-dom
import { act, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { MomentPost } from '#/contract/moments';
import type { VideoPlayer } from '#/platform/video';
import { useMomentVideo } from './useMomentVideo';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const voice = vi.hoisted(() => ({ sounds: true, tell: () => {} }));
const sound = (sounds: boolean) => {
  voice.sounds = sounds;
  voice.tell();
};
vi.mock('#/components/overlay/OverlayHost', () => ({ useHidden: () => false }));
vi.mock('#/lib/voice/micLock', () => ({ useMicBusy: () => false }));
vi.mock('#/lib/voice/audio', () => ({
  isSounding: () => voice.sounds,
  onSound: (listener: () => void) => {
    voice.tell = listener;
    return () => undefined;
  },
  onSilence: () => () => undefined,
  stopActivePlayback: () => sound(false),
}));

test('a video silences the voice beneath its page, rests while a comment is heard or its tab is left, and stays paused then', () => {
  vi.useFakeTimers();
  const player = {
    playing: true,
    play: () => void (player.playing = true),
    pause: () => void (player.playing = false),
  };
  let video = {} as ReturnType<typeof useMomentVideo>;
  function Page() {
    video = useMomentVideo({ duration_s: 5 } as MomentPost);
    return <Video onPlayer={video.onPlayer} />;
  }
  function Video({ onPlayer }: Pick<typeof video, 'onPlayer'>) {
    useEffect(() => onPlayer(player as unknown as VideoPlayer), [onPlayer]);
    return null;
  }
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Page />));
  const later = () => act(() => vi.advanceTimersByTime(1_000));
  const states: boolean[] = [voice.sounds];
  const note = () => states.push(player.playing);
  later();
  note();
  act(() => sound(true));
  note();
  act(() => sound(false));
  later();
  note();
  for (const value of ['hidden', 'visible']) {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    act(() => void document.dispatchEvent(new Event('visibilitychange')));
    note();
  }
  act(() => sound(true));
  act(() => sound(false));
  act(() => void video.toggle());
  later();
  note();
  expect(states).toEqual([false, true, false, true, false, true, false]);
  act(() => root.unmount());
  vi.useRealTimers();
});
