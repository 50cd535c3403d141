// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AdminMedia } from './AdminMedia';

/**
 * Fake players by media id, filled as videos start and read back by heardAfter. It is made with
 * vi.hoisted because vi.mock factories run before the ordinary constants of a module exist.
 */
const players = vi.hoisted(() => new Map<string, { playing: boolean }>());
vi.mock('#/platform/video', () => ({
  VideoSurface: () => null,
  createVideoPlayer(uri: string) {
    const player = {
      playing: false,
      play: () => void (player.playing = true),
      pause: () => void (player.playing = false),
      release: () => void (player.playing = false),
      on: () => () => undefined,
    };
    // The key is the word after "media/" in the address, so "one" and "two" can be asked for by
    // name. An address without that part throws here.
    players.set(/media\/(\w+)/.exec(uri)![1]!, player);
    return player;
  },
}));
const voice = vi.hoisted(() => ({ begins: () => {} }));
vi.mock('#/lib/voice/audio', () => ({
  stopActivePlayback: () => undefined,
  onSound: (listener: () => void) => {
    // Keeps just the latest listener, which is that of the video started last. The test calls it
    // to act as a voice note that begins.
    voice.begins = listener;
    return () => undefined;
  },
}));
vi.mock('#/components/voice/VoiceNoteBar', () => ({ VoiceNoteBar: () => null }));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
/**
 * A plain object that React does not watch, so a change to it shows after the next render, which
 * cover asks for.
 */
const layer = vi.hoisted(() => ({ covers: false }));
vi.mock('#/components/overlay/OverlayHost', () => ({ useCovered: () => layer.covers }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('of reported videos and voices only the last one that was started is heard, and none beneath a call', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  const videos = () =>
    ['one', 'two'].map((media_id) => (
      <AdminMedia key={media_id} item={{ id: media_id, media_id, media_kind: 'video' }} />
    ));
  /** Who plays after that. A player that has left the page is released a moment later. */
  const heardAfter = async (work: () => void) => {
    await act(async () => work());
    // A turn of the timer queue lets the delayed release happen before the players are read.
    await new Promise((end) => setTimeout(end));
    return [...players].flatMap(([id, { playing }]) => (playing ? id : []));
  };
  // A started video no longer has this button, so the first match moves on: the first press starts
  // "one", the second "two".
  const start = () => page.querySelector<HTMLElement>('[aria-label="Play the video"]')!.click();
  const cover = (covers: boolean) => () => {
    layer.covers = covers;
    root.render(videos());
  };

  expect(await heardAfter(cover(false))).toEqual([]);
  expect(await heardAfter(start)).toEqual(['one']);
  expect(await heardAfter(start)).toEqual(['two']);
  expect(await heardAfter(cover(true))).toEqual([]);
  // Being covered pauses without forgetting: "two" is still the started one and plays on by
  // itself.
  expect(await heardAfter(cover(false))).toEqual(['two']);
  expect(await heardAfter(voice.begins)).toEqual([]);
});
