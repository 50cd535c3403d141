import type { Envelope, SealedContent } from '#/contract/chat';
import { open } from '#/platform/cipher';
import { fromB64, type KeyPair } from './primitives';
import type { DeviceKeyEntry } from './tables';
import { unwrapKey } from './wrap';

export const VERSION = 1;

/** Binds an envelope to its direct chat, the same text from both sides. */
export function dmContext(oneId: string, otherId: string): string {
  return `dm:${[oneId, otherId].sort().join(':')}`;
}

export function groupContext(groupId: string): string {
  return `grp:${groupId}`;
}

interface Opening {
  me: KeyPair;
  /** This device: "<user id>:<device id>". */
  myId: string;
  /** The sender's devices, in the order to try. */
  senderPks: DeviceKeyEntry[];
  context: string;
  envelope: Envelope;
}

/** Throws for an envelope that isn't for this device, or wasn't sealed by that sender for that conversation. */
export function openMessage({ me, myId, senderPks, context, envelope }: Opening): SealedContent {
  if (envelope?.v !== VERSION) throw new Error('unsupported message version');
  const wrapped = Object.hasOwn(envelope.w ?? {}, myId) ? envelope.w[myId] : null;
  if (!wrapped) throw new Error('not encrypted for this device');

  const associated = `${context}|${envelope.s}`;
  const unwrap = ({ pk }: DeviceKeyEntry) => unwrapKey(me, pk, wrapped, `${associated}|${myId}`);
  const plain = open(firstOf(senderPks, unwrap), fromB64(envelope.n), fromB64(envelope.c), associated);
  const content = JSON.parse(new TextDecoder().decode(plain)) as SealedContent | null;
  if (typeof content !== 'object' || content === null) throw new Error('not a message');
  return content;
}

function firstOf<T>(devices: DeviceKeyEntry[], unwrap: (device: DeviceKeyEntry) => T): T {
  let failure: unknown = new Error('sender key unknown');
  for (const device of devices) {
    try {
      return unwrap(device);
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}
