import { expect, test, vi } from 'vitest';
import type * as Media from './media';
import { createDirectMedia } from './directMedia';

const connection = Object.assign(new EventTarget(), { close: () => undefined });
const noTracks = () => [];
const silence = { getTracks: noTracks, getAudioTracks: noTracks, getVideoTracks: noTracks };
vi.mock('./media', async (original) => ({
  ...(await original<typeof Media>()),
  hasWebRTC: true,
  openConnection: async () => connection,
  getLocalStream: async () => silence,
}));

test('a camera that was turned off stays off for the other side, whatever pictures still come', async () => {
  const media = createDirectMedia({ room: 'r', video: false, role: 'callee' }, { token: 't', userId: 'u' });
  media.open();
  media.enter('connected');
  await expect.poll(() => media.view.get().localStream).toBe(silence);
  const [channel, track] = [
    new EventTarget(),
    Object.assign(new EventTarget(), { kind: 'video', muted: true }),
  ];
  const tell = (v: boolean) =>
    channel.dispatchEvent(new MessageEvent('message', { data: JSON.stringify({ t: 'cam', v }) }));
  connection.dispatchEvent(Object.assign(new Event('datachannel'), { channel }));
  tell(false);
  connection.dispatchEvent(Object.assign(new Event('track'), { track, streams: [] }));
  track.dispatchEvent(new Event('unmute'));
  expect(media.view.get()).toMatchObject({ remoteVideo: true, peerCameraOff: true });
  tell(true);
  expect(media.view.get().peerCameraOff).toBe(false);
});
