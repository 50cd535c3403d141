import type { IceCandidate, SessionDescription, Signal } from '#/contract/calls';
import { tuned, tuneSenders } from './callQuality';

interface Options {
  /** Of two offers that cross, the polite side takes back its own. */
  polite: boolean;
  videoBps?: number;
  send(signal: Signal): Promise<unknown>;
}

/** One connection to another phone, and what both say until they agree on its media. */
export interface Link {
  connection: RTCPeerConnection;
  /** Proposes the media that we send now; done when it was sent. */
  offer(): Promise<void>;
  /** What the other side says. A message that can't be followed changes nothing. */
  take(signal: Signal): Promise<void>;
}

export function createLink(connection: RTCPeerConnection, { polite, videoBps, send }: Options): Link {
  /** Descriptions are worked on one after another, each to its end. */
  const inOrder = createQueue();
  /** They arrive in the order in which they were made. */
  const outgoing = createQueue();
  const candidates: IceCandidate[] = [];
  let isRemoteKnown = false;
  /** Our offer that nobody has answered yet. */
  let offered: SessionDescription | null = null;
  /** Something changed since. */
  let mustOffer = false;

  connection.addEventListener('icecandidate', ({ candidate }) => {
    if (candidate) send({ kind: 'ice', payload: jsonOf(candidate) }).catch(() => undefined);
  });
  connection.addEventListener('iceconnectionstatechange', () => {
    if (isConnected(connection)) void tuneSenders(connection, videoBps);
  });

  async function describe(kind: SessionDescription['type']): Promise<{ sent: Promise<unknown> }> {
    const made = await (kind === 'offer' ? connection.createOffer() : connection.createAnswer());
    const { sdp = '' } = tuned(made);
    const payload = { type: kind, sdp };
    await connection.setLocalDescription(payload);
    if (kind === 'offer') offered = payload;
    return { sent: outgoing(() => send({ kind, payload })) };
  }

  async function propose(): Promise<{ sent: Promise<unknown> } | null> {
    mustOffer = offered !== null;
    if (mustOffer) return null;
    const offer = await describe('offer');
    const mine = offered;
    offer.sent.catch(() => inOrder(() => takeBack(mine))).catch(() => undefined);
    return offer;
  }

  /** An offer that never arrived must not keep the next one waiting. */
  async function takeBack(offer: SessionDescription | null): Promise<void> {
    if (offered !== offer || connection.signalingState === 'closed') return;
    await connection.setLocalDescription({ type: 'rollback' });
    offered = null;
  }

  async function takeDescription(description: SessionDescription): Promise<void> {
    const isOffer = description.type === 'offer';
    const crosses = isOffer && offered !== null;
    if (isOffer ? crosses && !polite : !offered) return;
    // Where the offers cross, this takes back ours.
    await connection.setRemoteDescription(description);
    offered = null;
    isRemoteKnown = true;
    for (const candidate of candidates.splice(0)) await add(candidate);
    if (isOffer) (await describe('answer')).sent.catch(() => undefined);
    if (mustOffer || (crosses && hasUnsentTracks(connection))) await propose();
  }

  const add = (candidate: IceCandidate) => connection.addIceCandidate(candidate).catch(() => undefined);

  return {
    connection,
    async offer() {
      await (
        await inOrder(propose)
      )?.sent;
    },
    async take(signal) {
      if (signal.kind !== 'ice') {
        await inOrder(() => takeDescription(signal.payload)).catch(() => undefined);
      } else if (isRemoteKnown) await add(signal.payload);
      else candidates.push(signal.payload);
    },
  };
}

export const isConnected = ({ iceConnectionState }: RTCPeerConnection) =>
  iceConnectionState === 'connected' || iceConnectionState === 'completed';

function hasUnsentTracks(connection: RTCPeerConnection): boolean {
  return connection
    .getTransceivers()
    .some(({ sender, currentDirection }) => sender.track && !/send|stopped/.test(currentDirection ?? ''));
}

function jsonOf(candidate: RTCIceCandidate): IceCandidate {
  return typeof candidate.toJSON === 'function' ? candidate.toJSON() : candidate;
}

function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(job: () => Promise<T>): Promise<T> => {
    const result = last.then(job);
    last = result.catch(() => undefined);
    return result;
  };
}
