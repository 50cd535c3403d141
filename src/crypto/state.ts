import { pause } from '#/lib/pause';
import { createQueue } from '#/lib/queue';
import { dropSecret, putSecret, readSecret } from '#/tokenStore';
import { api } from './keysApi';
import { nativeX25519 } from './nativeCurve';
import {
  dhPublic,
  fromB64,
  newDeviceId,
  newIdentity,
  toB64,
  useNativeCurve as installCurve,
  type KeyPair,
} from './primitives';
import { clearTables, keyDirectory } from './tables';

interface Account {
  token: string;
  uid: string;
}

/** The keys of the account in force on this phone. */
export interface OwnKeys extends Account {
  id: KeyPair;
  device: string;
  /** "<user id>:<device id>", as the directory and envelopes name this device. */
  myId: string;
}

const PUBLISH_RETRIES = 6;
const PUBLISH_PAUSE_MS = 1_500;
const NOT_READY = 'Private messaging is not ready yet';

let account: Account | null = null;
let loaded: OwnKeys | null = null;
let starting: Promise<OwnKeys> | null = null;

installCurve(nativeX25519);

/** Loads this phone's keys for an account, or makes them, and publishes the public one. */
export function initE2EE(token: string, userId: string): Promise<OwnKeys> {
  if (starting && account?.token === token && account.uid === userId) return starting;
  const mine = { token, uid: userId };
  account = mine;
  loaded = null;
  const run = start(mine);
  starting = run;
  run.catch(() => {
    if (starting === run) starting = null;
  });
  return run;
}

/** The keys in force, as soon as they are there. */
export async function whenReady(): Promise<OwnKeys> {
  if (!starting && account) await initE2EE(account.token, account.uid).catch(() => undefined);
  if (!starting) throw new Error(NOT_READY);
  return starting.catch(() => {
    throw new Error(NOT_READY);
  });
}

/** The user id whose keys are loaded or loading. */
export function me(): string | undefined {
  return account?.uid;
}

/** Whether another session than this one has its keys loaded or loading. */
export function isOvertaken(token: string): boolean {
  return account !== null && account.token !== token;
}

/** The keys in force, null while they load. */
export function ownKeys(): OwnKeys | null {
  return loaded;
}

/** At log-out: the next sign-in of this account finds its keys again. */
export function lockE2EE(): void {
  forget();
  clearTables();
}

/** The account was deleted: its keys are revoked, and gone from this phone. */
export async function shutdownE2EE(token: string, userId: string): Promise<void> {
  if (loaded?.uid === userId) {
    await api('/keys/revoke', { token, device_id: loaded.device }).catch(() => undefined);
  }
  if (account?.uid === userId) forget();
  clearTables();
  await inTurn(() => dropIdentity(userId));
}

function forget(): void {
  account = null;
  loaded = null;
  starting = null;
}

async function start(mine: Account): Promise<OwnKeys> {
  const { id, device } = await inTurn(() => loadIdentity(mine.uid));
  void publish(mine, device, toB64(id.pk));
  // Another account, or none, may have taken over meanwhile.
  if (account !== mine) return whenReady();
  keyDirectory.set(mine.uid, { at: Date.now() });
  loaded = { ...mine, id, device, myId: `${mine.uid}:${device}` };
  return loaded;
}

async function loadIdentity(userId: string): Promise<Pick<OwnKeys, 'id' | 'device'>> {
  // Fails if the key can't be read now, and makes no other: messages for the old one would be lost.
  const secretKey = await readSecret(secretName(userId));
  const device = await readSecret(deviceName(userId));
  if (secretKey && device) {
    const sk = fromB64(secretKey);
    return { id: { sk, pk: await publicKey(userId, sk) }, device };
  }
  // A key belongs to one device id for good: what is left of an old pair must not meet half of the new one.
  await dropIdentity(userId);
  const made = { id: newIdentity(), device: newDeviceId() };
  await putSecret(secretName(userId), toB64(made.id.sk));
  await putSecret(publicName(userId), toB64(made.id.pk));
  await putSecret(deviceName(userId), made.device);
  return made;
}

/** The public key is worked out once and stored: doing so at every start would hold it up. */
async function publicKey(userId: string, sk: Uint8Array): Promise<Uint8Array> {
  const known = fromB64(await readSecret(publicName(userId)));
  if (known.length === sk.length) return known;
  const pk = dhPublic(sk);
  await putSecret(publicName(userId), toB64(pk)).catch(() => undefined);
  return pk;
}

async function dropIdentity(userId: string): Promise<void> {
  await dropSecret(publicName(userId));
  await dropSecret(secretName(userId));
  await dropSecret(deviceName(userId));
}

const publicName = (userId: string) => `e2ee.pk.${userId}`;
const secretName = (userId: string) => `e2ee.sk.${userId}`;
const deviceName = (userId: string) => `e2ee.dev.${userId}`;

/** Two sign-ins of one account at once must end with the same keys. */
const inTurn = createQueue();

async function publish({ token }: Account, device: string, key: string): Promise<void> {
  for (let retry = 0; retry <= PUBLISH_RETRIES; retry += 1) {
    if (retry > 0) {
      await pause(PUBLISH_PAUSE_MS * retry);
      if (account?.token !== token) return;
    }
    try {
      await api('/keys/publish', { token, device_id: device, key });
      return;
    } catch {
      // Tries again: until the key is published, others can't seal messages for this phone.
    }
  }
}
