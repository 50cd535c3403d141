import type { DeviceKey } from '#/contract/keys';
import { isWithin } from '#/lib/isWithin';
import { changeText } from '#/lib/keepText';
import { createBus } from '#/lib/store';
import * as kv from '#/platform/kv';
import { api } from './keysApi';
import { fromB64 } from './primitives';
import { me, ownKeys, whenReady } from './state';
import { keyDirectory, type DeviceKeyEntry } from './tables';
import { warmFor } from './wrap';

const PINS = 'morvex.e2ee.pins';
const FRESH_MS = 300_000;
const FRESH_WHILE_CHATTING_MS = 8_000;

const keyChanged = createBus<[userId: string]>();
const downloads = new Map<string, Promise<void>>();
let pins: Promise<Map<string, string>> | null = null;

/** Tells that the server names another key for a device than it first did. The first one stays in use. */
export const onKeyChange = keyChanged.on;

/**
 * The devices of these users. With `preferCached`, keys that are known serve at once, however old they are; fresh ones
 * are then fetched for the next time.
 */
export async function deviceKeys(
  userIds: string[],
  maxAgeMs = FRESH_MS,
  preferCached = false,
): Promise<Map<string, DeviceKeyEntry[]>> {
  await whenReady();
  const users = [...new Set(userIds)].filter(Boolean);
  if (preferCached) await fillFromPins(users);
  const isStale = (user: string) => !isWithin(maxAgeMs, keyDirectory.get(user)?.at);
  const missing = users.filter((user) => !keyDirectory.get(user)?.devices);
  const stale = users.filter((user) => !missing.includes(user) && isStale(user));

  if (preferCached) download(stale).catch(() => undefined);
  await download(preferCached ? missing : [...missing, ...stale]);
  return new Map(users.map((user) => [user, withThisDevice(user, keyDirectory.get(user)?.devices ?? [])]));
}

export function forgetKeys(userId: string): void {
  keyDirectory.delete(userId);
}

/** While a chat is open: keeps its people's keys fresh and does the slow part of sealing ahead of time. */
export async function warmSeal(userIds: string[]): Promise<void> {
  try {
    const devices = [...(await deviceKeys(userIds, FRESH_WHILE_CHATTING_MS)).values()].flat();
    const own = ownKeys();
    if (own && devices.length > 0) {
      warmFor(
        own.id,
        devices.map((device) => device.pk),
      );
    }
  } catch {
    // Sending does it, then.
  }
}

/** This phone can open its own messages before the server lists it. */
function withThisDevice(user: string, devices: DeviceKeyEntry[]): DeviceKeyEntry[] {
  const own = ownKeys();
  if (own?.uid !== user || devices.some((device) => device.id === own.myId)) return devices;
  return [...devices, { id: own.myId, pk: own.id.pk }];
}

async function fillFromPins(users: string[]): Promise<void> {
  const pinned = [...(await loadPins())];
  for (const user of users) {
    if (keyDirectory.get(user)?.devices) continue;
    const devices = pinned.filter(([id]) => id.startsWith(`${user}:`)).map(([id, key]) => entryOf(id, key));
    if (devices.length > 0 || user === me()) keyDirectory.set(user, { at: 0, devices });
  }
}

async function download(users: string[]): Promise<void> {
  const asked = users.filter((user) => !downloads.has(user));
  if (asked.length > 0) {
    const run = fetchKeys(asked).finally(() => asked.forEach((user) => downloads.delete(user)));
    for (const user of asked) downloads.set(user, run);
  }
  await Promise.all(users.map((user) => downloads.get(user)));
}

async function fetchKeys(users: string[]): Promise<void> {
  const { token } = await whenReady();
  const reply = await api('/keys/get', { token, user_ids: users });
  const keys = new Map(Object.entries(reply.keys ?? {}));
  const known = await loadPins();
  const before = known.size;
  const at = Date.now();
  for (const user of users) {
    const devices = (keys.get(user) ?? []).map((device) => pinnedEntry(user, device, known));
    keyDirectory.set(user, { at, devices });
  }
  if (known.size > before) await storePins(known).catch(() => undefined);
}

/** If another tab has stored a device's first key already, that one counts here, too, from the next look on. */
function storePins(known: Map<string, string>): Promise<void> {
  return changeText(PINS, (text) => {
    for (const [id, key] of Object.entries(parsePins(text))) known.set(id, key);
    return JSON.stringify(Object.fromEntries(known));
  });
}

function pinnedEntry(user: string, device: DeviceKey, known: Map<string, string>): DeviceKeyEntry {
  const id = `${user}:${device.device_id}`;
  if (user === me()) return entryOf(id, device.key);
  const pin = known.get(id);
  if (pin === undefined) known.set(id, device.key);
  else if (pin !== device.key) keyChanged.emit(user);
  return entryOf(id, pin ?? device.key);
}

function entryOf(id: string, key: string): DeviceKeyEntry {
  return { id, pk: fromB64(key) };
}

function loadPins(): Promise<Map<string, string>> {
  return (pins ??= (async () => {
    return new Map(Object.entries(parsePins(await kv.get(PINS).catch(() => null))));
  })());
}

function parsePins(text: string | null): Record<string, string> {
  try {
    return (JSON.parse(text ?? '{}') as Record<string, string> | null) ?? {};
  } catch {
    return {};
  }
}
