import type { GroupSignal, Signal } from '#/contract/calls';
import type { CallEvent } from '#/contract/events';
import { closeStream } from '#/platform/rtc';
import { social } from '#/social';
import { errorText } from '../errorText';
import { insist } from '../insist';
import { createQueue } from '../queue';
import { createStore, type Readable } from '../store';
import { showToast } from '../toastBus';
import { openCallSound } from './audio';
import type { GroupCall } from './call';
import { onCallEvent } from './callBus';
import { GROUP_VIDEO_BPS } from './callQuality';
import { createCallClock } from './clock';
import { takeEarlyEvents } from './earlyEvents';
import { createLink, type Link } from './link';
import { getLocalStream, hasWebRTC, onCameraLost, openConnection, startFailure } from './media';
import { createOwnCamera } from './ownCamera';
import { keepMicrophone } from './ownMicrophone';
import { privateCall } from './privateCall';
import { unknownMember, updateTile, type CallMember, type MemberTile } from './tiles';

export interface GroupView {
  /** The user has accepted, and the server hasn't let them in yet. */
  answering: boolean;
  /** Everybody else, in the order in which they became known. */
  tiles: readonly MemberTile[];
  localStream: MediaStream | null;
  muted: boolean;
  /** Until an admin lets the user speak again. */
  mutedByAdmin: boolean;
  cameraOn: boolean;
  speakerOn: boolean;
  front: boolean;
  error: string;
}

export interface GroupMedia {
  view: Readable<GroupView>;
  seconds: Readable<number>;
  /** Rings for an offered call; begins one that the user is in. */
  open(): void;
  /** The user has accepted: it stops ringing. */
  answer(): void;
  close(): void;
  toggleMute(): void;
  toggleSpeaker(): void;
  toggleCamera(): Promise<void>;
  flip(): Promise<void>;
  /** For admins. */
  forceMute(member: MemberTile): void;
  kick(userId: string): void;
}

interface Session {
  token: string;
  userId: string;
}

/** Tries for over a minute: whoever is cut off for longer leaves the call. */
const TELLINGS = 14;

/** Sound and pictures of a group's call: a connection to each of the others. */
export function createGroupMedia(call: GroupCall, { token, userId }: Session): GroupMedia {
  const { group_id: groupId, video } = call;
  const isActive = call.phase === 'active';
  const view = createStore<GroupView>({
    answering: false,
    tiles: [],
    localStream: null,
    muted: Boolean(call.forced_mute),
    mutedByAdmin: Boolean(call.forced_mute),
    cameraOn: video,
    speakerOn: video,
    front: true,
    error: '',
  });
  const show = (changes: Partial<GroupView>) => view.set((held) => ({ ...held, ...changes }));
  const note = (member: CallMember, news?: Partial<MemberTile>) =>
    show({ tiles: updateTile(view.get().tiles, member, news) });

  const sound = openCallSound();
  const clock = createCallClock();
  /** By user id, from the moment on when a connection is being made. */
  const links = new Map<string, Promise<Link>>();
  const connections = new Map<string, RTCPeerConnection>();
  /** Candidates of members whose offer hasn't come yet. */
  const early = new Map<string, Signal[]>();
  /** By user id: what they are told of the own camera, one after another. */
  const tellings = new Map<string, ReturnType<typeof createQueue>>();
  const stops: (() => void)[] = [];
  let isOpen = false;
  let local: MediaStream | null = null;
  /** Settles when the own stream is ready to be sent, or couldn't be opened. */
  let localSettled: Promise<unknown> = Promise.resolve();

  async function start(): Promise<void> {
    clock.start();
    for (const peer of call.peers) note(peer);
    try {
      const opening = getLocalStream(video);
      localSettled = opening.then(adopt, () => undefined);
      await opening;
      await localSettled;
      if (!isOpen) return;
      sound.session(video);
      sound.goOnBehind();
      sound.speaker(view.get().speakerOn);
    } catch (error) {
      if (isOpen) show({ error: startFailure(error) });
      return;
    }
    for (const peer of call.peers) if (isOpen) await offerTo(peer);
  }

  function adopt(stream: MediaStream): void {
    if (!isOpen) return closeStream(stream);
    local = stream;
    onCameraLost(stream, cameraLost);
    keepMicrophone(stream, {
      isOpen: () => isOpen,
      show,
      connections: () => [...connections.values()],
      opened: applySound,
    });
    applySound();
    showCamera();
    show({ localStream: stream });
  }

  /** A member who has left meanwhile gets no offer, and keeps nobody else from theirs. */
  async function offerTo(peer: CallMember): Promise<void> {
    if (!isHere(peer.user_id)) return;
    try {
      const link = await linkTo(peer);
      await link.offer();
      tellCamera(peer.user_id);
    } catch (error) {
      if (isOpen && isHere(peer.user_id)) show({ error: startFailure(error) });
    }
  }

  const isHere = (id: string) => view.get().tiles.some(({ user_id }) => user_id === id);

  /** One connection for each member, however many ask for it at once. */
  function linkTo(member: CallMember): Promise<Link> {
    const id = member.user_id;
    const known = links.get(id);
    if (known) return known;
    const made = connect(member, () => isOpen && links.get(id) === made);
    links.set(id, made);
    made.catch(() => {
      if (links.get(id) === made) links.delete(id);
    });
    return made;
  }

  async function connect(member: CallMember, isCurrent: () => boolean): Promise<Link> {
    const id = member.user_id;
    const connection = await openConnection(token);
    await localSettled;
    if (!isCurrent()) {
      connection.close();
      throw new Error('They have left the call');
    }
    const link = createLink(connection, {
      polite: userId < id,
      videoBps: GROUP_VIDEO_BPS,
      send: (signal) => send(id, signal),
    });
    connections.set(id, connection);
    note(member);
    connection.addEventListener('track', ({ streams: [stream] }) => {
      if (!isCurrent() || !stream) return;
      note(unknownMember(id), { stream });
      applySound();
    });
    for (const track of local?.getTracks() ?? []) connection.addTrack(track, local!);
    for (const signal of early.get(id) ?? []) void link.take(signal);
    early.delete(id);
    return link;
  }

  const send = (to: string, { kind, payload }: GroupSignal) =>
    social.groupCallSignal(token, groupId, to, kind, payload);

  /** Says how it is when that sets out, also after a gap: what is newer must be neither lost nor overtaken. */
  function tellCamera(to: string): void {
    const inTurn = tellings.get(to) ?? createQueue();
    tellings.set(to, inTurn);
    const tell = () => send(to, { kind: 'meta', payload: { front: view.get().front, camera: isSeen() } });
    inTurn(() => insist(tell, () => isOpen && isHere(to), TELLINGS)).catch(() => undefined);
  }

  const tellAll = () => [...connections.keys()].forEach(tellCamera);

  function take(event: CallEvent): void {
    if (event.type === 'signal' || event.group_id !== groupId) return;
    if (event.type === 'group_signal') void takeSignal(event.from, event).catch(() => undefined);
    if (event.type === 'group_call_join') {
      note(event.user);
      tellCamera(event.user.user_id);
    }
    if (event.type === 'group_call_leave') remove(event.user_id);
    if (event.type === 'group_call_mute') {
      show({ mutedByAdmin: event.on, muted: event.on || view.get().muted });
      applySound();
    }
    if (event.type === 'group_call_muted') note(unknownMember(event.user_id), { forcedMute: event.on });
  }

  async function takeSignal(from: string, signal: GroupSignal): Promise<void> {
    if (signal.kind === 'meta') {
      const { front, camera } = signal.payload;
      note(unknownMember(from), { front: front !== false, cameraOff: camera === false });
    } else if (signal.kind === 'ice' && !links.has(from)) {
      early.set(from, [...(early.get(from) ?? []), signal]);
    } else {
      const link = await linkTo(unknownMember(from));
      await link.take(signal);
      if (signal.kind === 'offer') tellCamera(from);
    }
  }

  function remove(id: string): void {
    links.delete(id);
    early.delete(id);
    connections.get(id)?.close();
    connections.delete(id);
    hide(id);
  }

  const hide = (id: string) => show({ tiles: view.get().tiles.filter(({ user_id }) => user_id !== id) });

  /** During a private call the group hears nothing of it, and isn't heard. */
  function applySound(): void {
    const isAside = privateCall.get() !== null;
    sound.ringtone(!isActive && !view.get().answering && !isAside);
    for (const track of local?.getAudioTracks() ?? []) track.enabled = !view.get().muted && !isAside;
    for (const { stream } of view.get().tiles) {
      for (const track of stream?.getAudioTracks() ?? []) track.enabled = !isAside;
    }
  }

  /** Not during a private call either: its screen hides that the group's camera is on. */
  const isSeen = () => view.get().cameraOn && privateCall.get() === null;

  function showCamera(): void {
    for (const track of local?.getVideoTracks() ?? []) track.enabled = isSeen();
  }

  /** Tells the others, too: while the camera is off they see a face instead of black. */
  function turnCamera(cameraOn: boolean): void {
    show({ cameraOn });
    showCamera();
    tellAll();
  }

  const cameraLost = () => isOpen && turnCamera(false);

  const camera = createOwnCamera({
    view,
    show,
    isOpen: () => isOpen,
    media: () => local && { stream: local, connections: [...connections.values()] },
    // A member who comes meanwhile is sent the new camera's picture.
    turning: (turn) => (localSettled = turn),
    turned: tellAll,
    lost: cameraLost,
  });

  return {
    view,
    seconds: clock.seconds,
    open() {
      isOpen = true;
      stops.push(
        privateCall.subscribe(() => {
          applySound();
          turnCamera(view.get().cameraOn);
        }),
      );
      applySound();
      if (!isActive) return;
      stops.push(onCallEvent(take));
      if (hasWebRTC) void start();
      else clock.start();
      takeEarlyEvents().forEach(take);
    },
    answer() {
      show({ answering: true });
      applySound();
    },
    close() {
      isOpen = false;
      for (const stop of stops.splice(0)) stop();
      for (const connection of connections.values()) connection.close();
      connections.clear();
      links.clear();
      early.clear();
      if (local) closeStream(local);
      clock.stop();
      sound.stop();
    },
    toggleMute() {
      if (view.get().mutedByAdmin) return;
      show({ muted: !view.get().muted });
      applySound();
    },
    toggleSpeaker() {
      const speakerOn = !view.get().speakerOn;
      show({ speakerOn });
      sound.speaker(speakerOn);
    },
    async toggleCamera() {
      const { cameraOn } = view.get();
      if (!cameraOn && local && !(await camera.revive(local))) return;
      turnCamera(!cameraOn);
    },
    flip: camera.flip,
    forceMute({ user_id, forcedMute }) {
      note(unknownMember(user_id), { forcedMute: !forcedMute });
      social.groupCallForceMute(token, groupId, user_id, !forcedMute).catch((error: unknown) => {
        if (!isOpen || !isHere(user_id)) return;
        note(unknownMember(user_id), { forcedMute });
        showToast(errorText(error, 'Could not change their sound'));
      });
    },
    kick(id) {
      const tile = view.get().tiles.find(({ user_id }) => user_id === id);
      hide(id);
      social.groupCallKick(token, groupId, id).then(
        () => remove(id),
        (error: unknown) => {
          if (!isOpen) return;
          // Unless they have left meanwhile, they are still connected, and heard.
          if (tile && links.has(id)) note(tile);
          showToast(errorText(error, 'Could not remove them from the call'));
        },
      );
    },
  };
}
