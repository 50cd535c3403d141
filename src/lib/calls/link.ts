import type { IceCandidate, SessionDescription, Signal } from '#/contract/calls';
import { NoAnswer } from '../insist';
import { pause } from '../pause';
import { createQueue } from '../queue';
import { tuned, tuneSenders } from './callQuality';

/** An offer is sent again: a member who has only just come may not listen yet, and an answer may get lost. */
const UNANSWERED_MS = 3_000;
const UNSENT_MS = 1_000;
const OFFERS = 6;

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
  /** Our media changed since: another offer has to follow. */
  let mustOffer = false;

  connection.addEventListener('icecandidate', ({ candidate }) => {
    if (candidate) send({ kind: 'ice', payload: jsonOf(candidate) }).catch(() => undefined);
  });
  connection.addEventListener('iceconnectionstatechange', () => {
    if (isConnected(connection)) void tuneSenders(connection, videoBps);
  });

  async function describe(type: SessionDescription['type']): Promise<SessionDescription> {
    const made = await (type === 'offer' ? connection.createOffer() : connection.createAnswer());
    const description = { type, sdp: tuned(made).sdp ?? '' };
    await connection.setLocalDescription(description);
    return description;
  }

  async function propose(): Promise<{ sent: Promise<void> } | null> {
    mustOffer = offered !== null;
    if (mustOffer) return null;
    offered = await describe('offer');
    const sent = deliver(offered, OFFERS);
    sent.catch(() => undefined);
    return { sent };
  }

  /** Sends an offer until it is answered; done when it was sent for the first time. */
  async function deliver(offer: SessionDescription, tries: number): Promise<void> {
    const isOpen = () => offered === offer && connection.signalingState !== 'closed';
    const sendAgain = async (after: number, left = tries - 1) => {
      await pause(after);
      if (isOpen()) await deliver(offer, left);
    };
    // Sent again, the offer also names addresses of ours that the other side may have missed.
    const isFirst = tries === OFFERS;
    const payload = isFirst ? offer : { ...offer, sdp: connection.localDescription?.sdp || offer.sdp };
    try {
      await outgoing(async () => isOpen() && send({ kind: 'offer', payload }));
    } catch (error) {
      // Two who are connected may outlast a gap: after it, the other side must hear what is new here.
      if (isRemoteKnown && error instanceof NoAnswer) return sendAgain(UNSENT_MS, tries);
      if (tries > 1) return sendAgain(UNSENT_MS);
      await inOrder(() => takeBack(offer));
      throw error;
    }
    if (tries > 1) sendAgain(UNANSWERED_MS).catch(() => undefined);
  }

  /** An offer that never arrived must not keep the next one waiting. */
  async function takeBack(offer: SessionDescription): Promise<void> {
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
    if (isOffer) {
      const payload = await describe('answer');
      outgoing(() => send({ kind: 'answer', payload })).catch(() => undefined);
    }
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
