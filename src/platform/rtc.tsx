import { NativeModules, PermissionsAndroid, type StyleProp, type ViewStyle } from 'react-native';
import type * as WebRtc from 'react-native-webrtc';

export interface Rtc {
  PeerConnection: typeof RTCPeerConnection;
  SessionDescription: typeof RTCSessionDescription;
  IceCandidate: typeof RTCIceCandidate;
  getUserMedia(constraints: MediaStreamConstraints): Promise<MediaStream>;
}

const native = load();

/** Real-time media in its standard form; null when the platform has none. Remote sound plays by itself. */
export const rtc: Rtc | null = native && {
  PeerConnection: native.RTCPeerConnection as unknown as Rtc['PeerConnection'],
  SessionDescription: native.RTCSessionDescription as unknown as Rtc['SessionDescription'],
  IceCandidate: native.RTCIceCandidate as unknown as Rtc['IceCandidate'],
  getUserMedia: (constraints) =>
    native.mediaDevices.getUserMedia(constraints as never) as unknown as Promise<MediaStream>,
};

let askedForHeadsets = false;

/** Asks for the microphone, and for the camera when there will be video; true when all of it is granted. */
export async function askCallPermissions(video: boolean): Promise<boolean> {
  const { RECORD_AUDIO, CAMERA, BLUETOOTH_CONNECT } = PermissionsAndroid.PERMISSIONS;
  const needed = video ? [RECORD_AUDIO, CAMERA] : [RECORD_AUDIO];
  // Without the right to use Bluetooth, headsets stay silent on Android 12 and later; a call goes on without them.
  // Asked for each time, it would keep calls waiting behind other apps: the system answers there only when all is
  // granted.
  const wanted = askedForHeadsets ? needed : [...needed, BLUETOOTH_CONNECT];
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  askedForHeadsets = true;
  return needed.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
}

/** Asks a caller the same, before it rings at the other side. */
export const askBeforeRinging = (video: boolean) => askCallPermissions(video).catch(() => false);

/** Turns off the microphone and the camera behind a local stream. */
export function closeStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
  (stream as unknown as WebRtc.MediaStream).release();
}

export interface CameraFlip {
  /** The local stream whose video changes. */
  stream: MediaStream;
  /** Every connection that sends it. */
  connections: RTCPeerConnection[];
  front: boolean;
}

/** Turns every video track of a live stream to the other camera, for the viewer here and for the peers. */
export async function flipCamera({ stream, front }: CameraFlip): Promise<void> {
  for (const track of stream.getVideoTracks()) {
    const { width, height, frameRate } = track.getSettings();
    await track.applyConstraints({ width, height, frameRate, facingMode: front ? 'user' : 'environment' });
  }
}

export interface StreamViewProps {
  stream: MediaStream | null;
  mirror?: boolean;
  /** Drawn over another stream's view. */
  onTop?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The picture of a stream, filling its box. Draws nothing without a stream. */
export function StreamView({ stream, mirror = false, onTop = false, style }: StreamViewProps) {
  if (!native || !stream) return null;
  const { RTCView } = native;
  const streamURL = (stream as unknown as { toURL(): string }).toURL();
  return (
    <RTCView streamURL={streamURL} objectFit="cover" mirror={mirror} zOrder={onTop ? 1 : 0} style={style} />
  );
}

/** The package fails to load in a build without its native half. */
function load(): typeof WebRtc | null {
  if (!NativeModules.WebRTCModule) return null;
  try {
    // eslint-disable-next-line @typescript-eslint/no-require-imports
    const loaded = require('react-native-webrtc') as typeof WebRtc;
    return loaded.RTCPeerConnection && loaded.mediaDevices ? loaded : null;
  } catch {
    return null;
  }
}
