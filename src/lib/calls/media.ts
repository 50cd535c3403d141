import { iceServers, loadIceConfig } from '#/config';
import type { IceServer } from '#/contract/services';
import { errorText } from '#/lib/errorText';
import { takeMic } from '#/lib/voice/micLock';
import { whyNoRecording } from '#/platform/recorder';
import { askBeforeRinging, askCallPermissions, rtc } from '#/platform/rtc';

export { StreamView as VideoView } from '#/platform/rtc';

/** False in a build without real-time media. */
export const hasWebRTC = rtc !== null;

const SOUND = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };
const PICTURE = {
  facingMode: 'user',
  width: { ideal: 1280 },
  height: { ideal: 720 },
  frameRate: { ideal: 30 },
};

const PERMISSION_OFF = 'Microphone / camera permission is off — turn it on in Settings.';

/**
 * Asks before anybody's phone rings: the caller may look into another app until the other side answers, and the system
 * asks its questions only in front. Fails when the user refuses, or a browser finds no microphone.
 */
export async function askBeforeCall(video: boolean): Promise<void> {
  if (!hasWebRTC) {
    // Whoever answered would wait for a page that can't have a microphone.
    const reason = whyNoRecording();
    if (reason) throw reason;
    return;
  }
  const granted = await askBeforeRinging(video);
  if (!granted) throw new Error(PERMISSION_OFF);
}

/** The microphone, and the front camera when there is video. */
export async function getLocalStream(video: boolean): Promise<MediaStream> {
  if (!rtc) throw new Error('WebRTC not available');
  takeMic();
  const granted = await askCallPermissions(video).catch(() => false);
  if (!granted) throw new Error('permission denied');
  return rtc.getUserMedia({ audio: SOUND, video: video && PICTURE });
}

export const CAMERA_FAILURE = 'Could not turn on the camera — check the permission.';

const hasEnded = ({ readyState }: MediaStreamTrack) => readyState === 'ended';

/** Its camera was unplugged, or the system took it away: only another track brings a picture again. */
export const hasLostCamera = (stream: MediaStream) => stream.getVideoTracks().some(hasEnded);

export function onCameraLost(stream: MediaStream, lost: () => void): void {
  for (const track of stream.getVideoTracks()) track.addEventListener('ended', lost);
}

/** With the relays that the server gives out now: their credentials last a short time. */
export async function openConnection(token: string): Promise<RTCPeerConnection> {
  await loadIceConfig(token);
  if (!rtc) throw new Error('WebRTC not available');
  return new rtc.PeerConnection({ iceServers: usableServers(iceServers()) });
}

/** One entry without its address or credentials makes a browser refuse the whole list. */
export function usableServers(servers: readonly IceServer[]): IceServer[] {
  return servers.flatMap((server) => {
    const urls = [server.urls].flat().filter((url) => /^(stun|turn)s?:[^:?]/.test(url));
    const isRelay = urls.some((url) => url.startsWith('turn'));
    if (urls.length === 0 || (isRelay && !(server.username && server.credential))) return [];
    return [{ ...server, urls }];
  });
}

/** Why a call couldn't begin, for its status line. */
export function startFailure(error: unknown): string {
  const text = errorText(error, 'Could not start the call.');
  return /permission|denied/i.test(text) ? PERMISSION_OFF : text;
}
