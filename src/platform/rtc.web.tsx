import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { browserPermission, isRefusal } from './browserPermission';
import type { CameraFlip, Rtc, StreamViewProps } from './rtc';

const supported = typeof RTCPeerConnection !== 'undefined' && typeof navigator.mediaDevices !== 'undefined';

export const rtc: Rtc | null = supported
  ? {
      PeerConnection: audiblePeerConnection(),
      SessionDescription: RTCSessionDescription,
      IceCandidate: RTCIceCandidate,
      getUserMedia,
    }
  : null;

/** The browser asks when the stream is opened. */
export async function askCallPermissions(_video: boolean): Promise<boolean> {
  return true;
}

/**
 * Opens a stream and closes it: only this makes a browser ask. Fails where there is no microphone or camera, so that
 * nobody is rung by a caller who can't be heard.
 */
export async function askBeforeRinging(video: boolean): Promise<boolean> {
  const needed = video ? (['microphone', 'camera'] as const) : (['microphone'] as const);
  const states = await Promise.all(needed.map(browserPermission));
  const devices = await navigator.mediaDevices.enumerateDevices();
  const isThere = (kind: MediaDeviceKind) => devices.some((device) => device.kind === kind);
  const isComplete = isThere('audioinput') && (!video || isThere('videoinput'));
  if (isComplete && states.every((state) => state === 'granted')) return true;
  try {
    closeStream(await navigator.mediaDevices.getUserMedia({ audio: true, video }));
    return true;
  } catch (error) {
    if (isRefusal(error)) return false;
    throw error;
  }
}

async function getUserMedia(constraints: MediaStreamConstraints): Promise<MediaStream> {
  try {
    return await navigator.mediaDevices.getUserMedia(constraints);
  } catch (error) {
    throw isRefusal(error) ? new Error('permission denied') : error;
  }
}

export function closeStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** A browser can't turn a running track round: the other camera's track takes its place everywhere. */
export async function flipCamera({ stream, connections, front }: CameraFlip): Promise<void> {
  for (const old of stream.getVideoTracks()) {
    const { width, height, frameRate } = old.getSettings();
    const open = async (facingMode: string) => {
      const video = {
        width: { ideal: width },
        height: { ideal: height },
        frameRate: { ideal: frameRate },
        facingMode,
      };
      return (await getUserMedia({ video })).getVideoTracks()[0]!;
    };
    // Many phones have only one camera open at a time.
    old.stop();
    const track = await open(front ? 'user' : 'environment').catch(() =>
      open(front ? 'environment' : 'user'),
    );
    track.enabled = old.enabled;
    stream.removeTrack(old);
    stream.addTrack(track);
    const senders = connections.flatMap((connection) => connection.getSenders());
    await Promise.all(
      senders.filter((sender) => sender.track === old).map((sender) => sender.replaceTrack(track)),
    );
  }
}

export function StreamView({ stream, mirror = false, style }: StreamViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useLayoutEffect(() => {
    if (video.current) video.current.srcObject = stream;
  }, [stream]);
  if (!stream) return null;
  return (
    <View style={[styles.clip, style]}>
      <video
        ref={video}
        autoPlay
        playsInline
        // Remote sound has an element of its own, and nobody wants to hear their own.
        muted
        disablePictureInPicture
        style={{
          position: 'absolute',
          width: '100%',
          height: '100%',
          objectFit: 'cover',
          transform: mirror ? 'scaleX(-1)' : undefined,
          pointerEvents: 'none',
        }}
      />
    </View>
  );
}

/** On a phone a connection's sound plays by itself; a browser plays it through an audio element. */
function audiblePeerConnection(): typeof RTCPeerConnection {
  return class extends RTCPeerConnection {
    private readonly voices = new Set<HTMLAudioElement>();

    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      this.addEventListener('track', ({ track }) => {
        if (track.kind !== 'audio') return;
        const voice = new Audio();
        voice.hidden = true;
        voice.autoplay = true;
        voice.srcObject = new MediaStream([track]);
        document.body.append(voice);
        this.voices.add(voice);
        track.addEventListener('ended', () => this.silence(voice));
      });
    }

    override close() {
      super.close();
      this.voices.forEach((voice) => this.silence(voice));
    }

    private silence(voice: HTMLAudioElement) {
      voice.srcObject = null;
      voice.remove();
      this.voices.delete(voice);
    }
  };
}

const styles = StyleSheet.create({ clip: { overflow: 'hidden' } });
