import { SERVER_URL } from '#/config';
import type { PushData } from '#/contract/events';
import * as kv from '#/platform/kv';
import {
  askForPush,
  devicePushToken,
  lastPushTap,
  onPush,
  onPushTap,
  pushPermission,
  pushPlatform,
  setPushChannel,
  setPushRule,
  type PushRecord,
  type Tap,
} from '#/platform/push';
import { social } from '#/social';
import { isWithin } from '../isWithin';
import { isLeaving } from './goodbyes';

const STARTING_TAP_KEY = 'kivo.startingTap';
/** One start may load the logic twice, for an update; later ones have nothing to do with the tap. */
const START_MS = 60_000;
const CHANNEL = { id: 'default', name: 'Kivo', vibration: [0, 200, 100, 200], lightColor: '#ff7a4d' };

/** A direct message that came as a push, with all that its chat needs. */
export type MessagePush = PushData & Required<Pick<PushData, 'message' | 'from' | 'username'>>;

let deviceToken: string | null = null;
let activeUser: string | null = null;
/** A tap that started the app is also told as a live one. */
let lastTapId: string | null = null;

// The account in use has its own banners while the app is open; the system speaks for the others that are here.
setPushRule(({ to }, inFront) => {
  if (isLeaving(to)) return false;
  return !inFront || Boolean(to && activeUser && to !== activeUser);
});

export function setActivePushUser(userId: string | null | undefined): void {
  activeUser = userId || null;
}

/** Whether the app shows this account. */
export const isActivePushUser = (userId: string) => userId === activeUser;

/** Answers the device's push token; without the permission or a push service, nothing. */
export async function registerForPush(token: string | null | undefined): Promise<string | undefined> {
  if (!token) return undefined;
  try {
    await setPushChannel(CHANNEL);
    if ((await pushPermission()) !== 'granted' && (await askForPush()) !== 'granted') return undefined;
    const device = await devicePushToken(SERVER_URL);
    if (!device) return undefined;
    deviceToken = device;
    await social.pushRegister(token, device, pushPlatform);
    return device;
  } catch {
    return undefined;
  }
}

/** Registers this device for another account that is signed in on it, too. */
export async function registerForPushAs(token: string | null | undefined): Promise<void> {
  if (token && deviceToken)
    await social.pushRegister(token, deviceToken, pushPlatform).catch(() => undefined);
}

export async function unregisterPush(token: string | null | undefined): Promise<void> {
  const device = deviceToken;
  deviceToken = null;
  if (token && device) await social.pushUnregister(token, device).catch(() => undefined);
}

export function onMessagePush(listener: (push: MessagePush) => void): () => void {
  return onPush((record) => {
    const push = record as Partial<PushData>;
    if (push.type === 'dm' && push.message && push.from && push.username) listener(push as MessagePush);
  });
}

/** Also tells the tap that started the app. */
export function onNotificationTap(listener: (push: PushData) => void): () => void {
  let listening = true;
  const take = ({ id, data }: Tap) => {
    if (!listening || (id && id === lastTapId)) return;
    lastTapId = id;
    if (isPush(data)) listener(data);
  };
  const stop = onPushTap(take);
  void startingTap().then(
    (tap) => tap && take(tap),
    () => undefined,
  );
  return () => {
    listening = false;
    stop();
  };
}

/**
 * Android tells the tap that once opened the app again at later starts, from the list of recent apps or after an
 * update: those must not lead back to an old notification.
 */
async function startingTap(): Promise<Tap | null> {
  const tap = await lastPushTap();
  if (!tap?.id) return tap;
  const told = (await kv.get(STARTING_TAP_KEY).catch(() => null)) ?? '';
  if (told.endsWith(` ${tap.id}`)) return isWithin(START_MS, Number.parseInt(told, 10)) ? tap : null;
  await kv.set(STARTING_TAP_KEY, `${Date.now()} ${tap.id}`).catch(() => undefined);
  return tap;
}

const isPush = (data: PushRecord): data is PushRecord & PushData => Boolean(data.type);
