import { closeStream } from '#/platform/rtc';
import { getLocalStream, startFailure } from './media';

interface MicrophoneCall {
  isOpen: () => boolean;
  show: (changes: { error: string }) => void;
  /** Those that send the stream. */
  connections: () => RTCPeerConnection[];
  /** Another microphone is in the stream, and must be as silent as the one before. */
  opened: () => void;
}

/** A headset that is unplugged in a call, or has an empty battery, takes its microphone along: the next one opens. */
export function keepMicrophone(stream: MediaStream, call: MicrophoneCall): void {
  const { isOpen, show, connections, opened } = call;

  async function replace(lost: MediaStreamTrack): Promise<void> {
    if (!isOpen()) return;
    try {
      const next = await getLocalStream(false);
      const [track] = next.getAudioTracks();
      if (!isOpen() || !track) return closeStream(next);
      stream.removeTrack(lost);
      stream.addTrack(track);
      opened();
      watch(track);
      for (const sender of connections().flatMap((connection) => connection.getSenders())) {
        if (sender.track === lost) sender.replaceTrack(track).catch(() => undefined);
      }
    } catch (error) {
      if (isOpen()) show({ error: startFailure(error) });
    }
  }

  const watch = (track: MediaStreamTrack) => track.addEventListener('ended', () => void replace(track));
  stream.getAudioTracks().forEach(watch);
}
