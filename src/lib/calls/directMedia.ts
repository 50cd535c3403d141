import type { CallMetaMessage, Signal } from '#/contract/calls';
import { closeStream } from '#/platform/rtc';
import { social } from '#/social';
import { createStore, type Readable } from '../store';
import { openCallSound } from './audio';
import type { DirectCall } from './call';
import { onCallEvent } from './callBus';
import { tuneSenders } from './callQuality';
import { createCallClock } from './clock';
import { createLink, isConnected, type Link } from './link';
import {
  CAMERA_FAILURE,
  getLocalStream,
  hasWebRTC,
  onCameraLost,
  openConnection,
  startFailure,
} from './media';
import { createOwnCamera } from './ownCamera';
import { keepMicrophone } from './ownMicrophone';
import { privateCall } from './privateCall';

export interface DirectView {
  /** The user has accepted, and the server hasn't confirmed it yet. */
  answering: boolean;
  /** The other side was reached at least once. */
  connected: boolean;
  muted: boolean;
  speakerOn: boolean;
  cameraOn: boolean;
  /** The own stream carries a picture. */
  localVideo: boolean;
  localStream: MediaStream | null;
  /** The own camera is the front one: its picture is mirrored. */
  front: boolean;
  peerMuted: boolean;
  peerCameraOff: boolean;
  remoteVideo: boolean;
  remoteStream: MediaStream | null;
  remoteMirror: boolean;
  error: string;
}

export interface DirectMedia {
  view: Readable<DirectView>;
  seconds: Readable<number>;
  /** Listens and sounds, until `close`. */
  open(): void;
  enter(phase: DirectCall['phase']): void;
  /** The user has accepted: it stops ringing. */
  answer(): void;
  /** Turns everything off, and answers what became of the call. */
  close(): { connected: boolean; secs: number };
  toggleMute(): void;
  toggleSpeaker(): void;
  toggleCamera(): Promise<void>;
  flip(): Promise<void>;
}

interface Session {
  token: string;
  userId: string;
}

/** A browser stays "disconnected" for ever when the other side is gone. */
const LOST_AFTER_MS = 15_000;

/** Sound and picture of one call between two people. */
export function createDirectMedia(
  { room, video, role }: Pick<DirectCall, 'room' | 'video' | 'role'>,
  { token, userId }: Session,
): DirectMedia {
  const view = createStore<DirectView>({
    answering: false,
    connected: false,
    muted: false,
    speakerOn: video,
    cameraOn: video,
    localVideo: false,
    localStream: null,
    front: true,
    peerMuted: false,
    peerCameraOff: false,
    remoteVideo: false,
    remoteStream: null,
    remoteMirror: true,
    error: '',
  });
  const show = (changes: Partial<DirectView>) => view.set((held) => ({ ...held, ...changes }));
  const sound = openCallSound();
  const clock = createCallClock();
  /** What the other side said before our own media was there. */
  const early: Signal[] = [];

  let isOpen = false;
  let started = false;
  let stopListening = () => {};
  /** Closes the media, also what is still being opened. */
  let closeMedia = () => {};
  let connection: RTCPeerConnection | null = null;
  /** From the moment on when our own media is in the connection. */
  let link: Link | null = null;
  let local: MediaStream | null = null;
  let channel: RTCDataChannel | null = null;
  let hadVideo = false;
  /** Whether the other side's camera is on, as their app told it last. */
  let peerCameraOn: boolean | null = null;
  let lostTimer: ReturnType<typeof setTimeout> | undefined;

  const send = ({ kind, payload }: Signal) => social.rtcSignal(token, room, kind, payload, userId);

  function take(signal: Signal): void {
    if (link) void link.take(signal);
    else early.push(signal);
  }

  async function start(): Promise<void> {
    if (started || !hasWebRTC) return;
    started = true;
    privateCall.set(room);
    try {
      const [opened, stream] = await openMedia();
      if (!isOpen) return;
      connection = opened;
      listen(opened);
      local = stream;
      onCameraLost(stream, cameraLost);
      keepMicrophone(stream, {
        isOpen: () => isOpen,
        show,
        connections: () => (connection ? [connection] : []),
        opened: enableTracks,
      });
      hadVideo = video;
      enableTracks();
      for (const track of stream.getTracks()) opened.addTrack(track, stream);
      show({ localStream: stream, localVideo: video });
      sound.session(video);
      sound.goOnBehind();
      sound.speaker(view.get().speakerOn);
      const next = createLink(opened, { polite: role === 'callee', send });
      link = next;
      const waiting = early.splice(0);
      if (role === 'caller') {
        adopt(opened.createDataChannel('meta'));
        await next.offer();
      }
      for (const signal of waiting) void next.take(signal);
    } catch (error) {
      if (isOpen) show({ error: startFailure(error) });
    }
  }

  /** The connection and the own stream at once, for each takes its time. */
  async function openMedia(): Promise<[RTCPeerConnection, MediaStream]> {
    const opening = openConnection(token);
    const asking = getLocalStream(video);
    closeMedia = () => {
      opening.then((opened) => opened.close()).catch(() => undefined);
      asking.then(closeStream).catch(() => undefined);
    };
    try {
      return await Promise.all([opening, asking]);
    } catch (error) {
      closeMedia();
      throw error;
    }
  }

  function listen(to: RTCPeerConnection): void {
    to.addEventListener('track', ({ track, streams: [stream] }) => {
      if (!isOpen) return;
      if (stream) show({ remoteStream: stream });
      if (track.kind !== 'video') return;
      // A browser may take a track for muted whose pictures arrive; the other app knows better.
      show({ remoteVideo: true, peerCameraOff: peerCameraOn === null ? track.muted : !peerCameraOn });
      track.addEventListener('mute', () => show({ peerCameraOff: true }));
      // A camera that is off may send black pictures.
      track.addEventListener('unmute', () => show({ peerCameraOff: peerCameraOn === false }));
      track.addEventListener('ended', () => show({ remoteVideo: false }));
    });
    to.addEventListener('datachannel', (event) => adopt(event.channel));
    to.addEventListener('iceconnectionstatechange', () => {
      if (!isOpen) return;
      clearTimeout(lostTimer);
      if (isConnected(to)) {
        clock.start();
        show({ connected: true });
      } else if (to.iceConnectionState === 'failed') lose();
      else if (to.iceConnectionState === 'disconnected') lostTimer = setTimeout(lose, LOST_AFTER_MS);
    });
  }

  /** Ends the connection for good: nobody must be heard while the screen says that it is lost. */
  function lose(): void {
    connection?.close();
    connection = null;
    show({ error: 'Connection lost', remoteVideo: false });
  }

  function adopt(next: RTCDataChannel): void {
    channel = next;
    next.addEventListener('open', tellState);
    next.addEventListener('message', ({ data }) => takeState(data));
  }

  function tellState(): void {
    const { muted, cameraOn, front } = view.get();
    const tell = (t: CallMetaMessage['t'], v: boolean) => {
      if (channel?.readyState === 'open') channel.send(JSON.stringify({ t, v }));
    };
    try {
      tell('mute', muted);
      if (hadVideo) tell('cam', cameraOn);
      tell('face', front);
    } catch {
      // The channel has just closed.
    }
  }

  function takeState(text: unknown): void {
    const message = readState(text);
    if (!isOpen || !message) return;
    if (message.t === 'mute') show({ peerMuted: message.v });
    if (message.t === 'cam') {
      peerCameraOn = message.v;
      show({ peerCameraOff: !message.v });
    }
    if (message.t === 'face') show({ remoteMirror: message.v });
  }

  function enableTracks(): void {
    const { muted, cameraOn } = view.get();
    for (const track of local?.getAudioTracks() ?? []) track.enabled = !muted;
    for (const track of local?.getVideoTracks() ?? []) track.enabled = cameraOn;
  }

  function change(changes: Partial<DirectView>): void {
    show(changes);
    enableTracks();
    tellState();
  }

  /** Says that the camera is off, so that the other side isn't left with its last picture. */
  function cameraLost(): void {
    if (isOpen) change({ cameraOn: false });
  }

  const camera = createOwnCamera({
    view,
    show,
    isOpen: () => isOpen,
    media: () => local && connection && { stream: local, connections: [connection] },
    turned: tellState,
    lost: cameraLost,
  });

  async function addCamera(): Promise<void> {
    show({ cameraOn: true });
    try {
      const stream = await getLocalStream(true);
      const [track] = stream.getVideoTracks();
      // The user may have turned the camera off again meanwhile, or on twice.
      const isWanted = isOpen && view.get().cameraOn && local?.getVideoTracks().length === 0;
      if (!track || !connection || !link || !local || !isWanted) {
        closeStream(stream);
        if (isOpen && local?.getVideoTracks().length !== 1) show({ cameraOn: false });
        return;
      }
      for (const voice of stream.getAudioTracks()) voice.stop();
      local.addTrack(track);
      connection.addTrack(track, local);
      onCameraLost(local, cameraLost);
      hadVideo = true;
      sound.goOnBehind();
      change({ localVideo: true, error: '' });
      await link.offer().catch(() => undefined);
      await tuneSenders(connection);
    } catch {
      if (isOpen) show({ cameraOn: false, error: CAMERA_FAILURE });
    }
  }

  return {
    view,
    seconds: clock.seconds,
    open() {
      isOpen = true;
      stopListening = onCallEvent((event) => {
        if (event.type === 'signal' && event.room === room) take(event);
      });
    },
    enter(phase) {
      sound.ringback(phase === 'ringing');
      sound.ringtone(phase === 'incoming');
      if (phase === 'connected') void start();
    },
    answer() {
      show({ answering: true });
      sound.ringtone(false);
    },
    close() {
      isOpen = false;
      stopListening();
      clearTimeout(lostTimer);
      channel?.close();
      closeMedia();
      sound.stop();
      if (privateCall.get() === room) privateCall.set(null);
      return { connected: view.get().connected, secs: clock.stop() };
    },
    toggleMute: () => change({ muted: !view.get().muted }),
    toggleSpeaker() {
      const speakerOn = !view.get().speakerOn;
      show({ speakerOn });
      sound.speaker(speakerOn);
    },
    async toggleCamera() {
      const { cameraOn } = view.get();
      if (!cameraOn && local && !(await camera.revive(local))) return;
      if (local?.getVideoTracks().length) change({ cameraOn: !cameraOn });
      else if (cameraOn) show({ cameraOn: false });
      else await addCamera();
    },
    flip: camera.flip,
  };
}

/** What the other app tells of itself; anything else is null. */
export function readState(text: unknown): CallMetaMessage | null {
  try {
    const { t, v } = JSON.parse(String(text)) as CallMetaMessage;
    return ['mute', 'cam', 'face'].includes(t) ? { t, v: Boolean(v) } : null;
  } catch {
    return null;
  }
}
