/*
 * Answers WebRTC calls with made-up ids, tracks and descriptions. A connection remembers which of
 * its two descriptions are set, and once both are, connect sends the events that report it as
 * connected. Events leave through tell, which uses a timer, so none of them arrives before the
 * call that caused it has returned.
 */
import { later } from './engine';
import { emit } from './events';
import type { Answers } from './native';

// Connections that stand as soon as both descriptions are set; no sound or picture goes through them.

interface Transceiver {
  id: string;
  transceiverId: string;
}
interface Connection {
  transceivers: Transceiver[];
  isLocal?: boolean;
  isRemote?: boolean;
  isUp?: boolean;
  hasChannel?: boolean;
}

const connections = new Map<number, Connection>();
let made = 0;
/**
 * One counter serves the different kinds, so ids don't repeat: a first request for sound and
 * picture gives stream1, audio2 and video3.
 */
const nextId = (kind: string) => `${kind}${(made += 1)}`;

const SETTINGS = { width: 1280, height: 720, frameRate: 30, facingMode: 'user', deviceId: '1' };
/**
 * The default of -1 marks a track of the phone's own; any id from 0 up makes it a remote one.
 */
const track = (kind: string, peerConnectionId = -1) => ({
  id: nextId(kind),
  kind,
  label: kind,
  enabled: true,
  readyState: 'live',
  remote: peerConnectionId >= 0,
  peerConnectionId,
  settings: kind === 'video' ? SETTINGS : {},
});
const parameters = () => ({
  transactionId: 't',
  rtcp: { cname: 'c', reducedSize: true },
  headerExtensions: [],
  codecs: [],
  encodings: [{ active: true }],
});
const description = (type: string) => ({ type, sdp: 'v=0\r\na=rtpmap:111 opus/48000/2\r\n' });
/**
 * Lists the transceivers added so far, so a track must be added before the offer or answer that
 * should mention it. An unknown id throws at once in connectionOf, before there is a promise to
 * reject.
 */
const described = (id: number, type: string) => ({
  sdpInfo: description(type),
  newTransceivers: [],
  transceiversInfo: connectionOf(id).transceivers.map(({ transceiverId }) => ({
    transceiverId,
    isStopped: false,
    mid: null,
    currentDirection: null,
    direction: 'sendrecv',
    senderRtpParameters: parameters(),
    receiverRtpParameters: parameters(),
  })),
});
const tell = (event: string, body: object) => later(() => emit(event, body));

function connectionOf(id: number): Connection {
  const found = connections.get(id);
  if (!found) throw new Error(`There is no connection ${id}`);
  return found;
}

/**
 * Sets or, for a rollback, clears the flag of one side, then looks whether both stand. A caller
 * sets its offer locally, which tells have-local-offer, and then the answer remotely, which
 * completes the pair. The called side sets the remote offer first, so its local answer completes
 * the pair and tells stable. Only a local description tells the signaling state.
 */
function describe(id: number, side: 'isLocal' | 'isRemote', type: string) {
  const connection = connectionOf(id);
  connection[side] = type !== 'rollback';
  const isOpen = connection.isLocal && connection.isRemote;
  const signalingState = isOpen || type !== 'offer' ? 'stable' : 'have-local-offer';
  if (side === 'isLocal') tell('peerConnectionSignalingStateChanged', { pcId: id, signalingState });
  // isUp stays set, so describing a connection anew later doesn't send the connected events a
  // second time.
  if (isOpen && !connection.isUp) connect(id, connection);
  return Promise.resolve(described(id, type));
}

function connect(id: number, connection: Connection): void {
  connection.isUp = true;
  for (const iceConnectionState of ['checking', 'connected']) {
    tell('peerConnectionIceConnectionChanged', { pcId: id, iceConnectionState });
  }
  tell('peerConnectionStateChanged', { pcId: id, connectionState: 'connected' });
  const channel = { peerConnectionId: id, reactTag: 'channel', id: 1 };
  // The side that made a channel hears that its own one is open; the other side is handed a new
  // one. The tag and id match what createDataChannel returned, and hasChannel has to be set before
  // the second description, as connect runs once.
  if (connection.hasChannel) return void tell('dataChannelStateChanged', { ...channel, state: 'open' });
  const dataChannel = { ...channel, label: 'meta', ordered: true, readyState: 'open' };
  tell('peerConnectionDidOpenDataChannel', { pcId: id, dataChannel });
}

export const webRtc: Answers = {
  // The caller chooses the id. Map.set returns the map, which the two negations turn into true.
  peerConnectionInit: (_settings: object, id: number) => !!connections.set(id, { transceivers: [] }),
  // A kind is given only when its value is truthy: audio true with video false yields one audio
  // track.
  getUserMedia: (
    wanted: { audio?: unknown; video?: unknown },
    done: (id: string, tracks: object[]) => void,
  ) =>
    later(() =>
      done(
        nextId('stream'),
        ['audio', 'video']
          .filter((kind) => kind in wanted && wanted[kind as 'audio'])
          .map((kind) => track(kind)),
      ),
    ),
  // Adds a transceiver and also makes up what the far end would send back. The kind of the
  // received track is read from the id of the sent one by dropping its digits, so video3 gives
  // video; this relies on the form that nextId gives to ids.
  peerConnectionAddTrack(id: number, trackId: string) {
    const { transceivers } = connectionOf(id);
    const shared = { peerConnectionId: id, rtpParameters: parameters() };
    const transceiverId = nextId('transceiver');
    const sender = { ...shared, id: nextId('sender'), track: null };
    transceivers.push({ id: transceiverId, transceiverId });
    return {
      transceiverOrder: transceivers.length - 1,
      sender,
      transceiver: {
        id: transceiverId,
        peerConnectionId: id,
        mid: null,
        isStopped: false,
        direction: 'sendrecv',
        currentDirection: null,
        sender,
        receiver: { ...shared, id: nextId('receiver'), track: track(trackId.replace(/\d/g, ''), id) },
      },
    };
  },
  peerConnectionCreateOffer: (id: number) => Promise.resolve(described(id, 'offer')),
  peerConnectionCreateAnswer: (id: number) => Promise.resolve(described(id, 'answer')),
  peerConnectionSetLocalDescription: (id: number, { type }: { type: string }) =>
    describe(id, 'isLocal', type),
  peerConnectionSetRemoteDescription: (id: number, { type }: { type: string }) =>
    describe(id, 'isRemote', type),
  peerConnectionAddICECandidate: () => Promise.resolve(description('offer')),
  senderSetParameters: () => Promise.resolve(parameters()),
  createDataChannel(id: number, label: string) {
    connectionOf(id).hasChannel = true;
    return {
      peerConnectionId: id,
      reactTag: 'channel',
      label,
      id: 1,
      ordered: true,
      readyState: 'connecting',
    };
  },
  mediaStreamTrackApplyConstraints: (_id: string, wanted: object) => Promise.resolve({ ...wanted }),
};
