import { activity, onActivity } from './appState';
import * as kv from './kv';
import type { Permission } from './permission';
import type { Channel, PushRecord, Tap } from './push';
import { randomBytes } from './random';
import * as secure from './secure';
import { Unavailable } from './unavailable';

const DEVICE_KEY = 'kivo.pushDevice';
const WAIT_S = 25;
const PAUSE_AFTER_FAILURE_MS = 5_000;

export const pushPlatform: 'android' | 'web' = 'web';

let server = '';
let polling = false;
let naming: Promise<string> | null = null;
let isShown: (data: PushRecord, inFront: boolean) => boolean = (_, inFront) => !inFront;
const listeners = new Set<(data: PushRecord) => void>();
const tapListeners = new Set<(tap: Tap) => void>();

/** Browsers have no channels. */
export async function setPushChannel(_channel: Channel): Promise<void> {}

/** A browser without notifications still hands pushes to the open page. */
export async function pushPermission(): Promise<Permission> {
  return typeof Notification === 'undefined' ? 'granted' : toPermission(Notification.permission);
}

let asking: Promise<Permission> | null = null;

/** Once for all accounts that wait for the answer. */
export function askForPush(): Promise<Permission> {
  asking ??= ask().finally(() => (asking = null));
  return asking;
}

async function ask(): Promise<Permission> {
  const known = await pushPermission();
  if (known !== 'undetermined') return known;
  // Some browsers ask only right after a press; a touch that scrolled is none.
  if (!navigator.userActivation?.isActive) await nextPress();
  return toPermission(await Notification.requestPermission());
}

/** Once the app has done what was pressed: the question may use up what allows it to copy a text or open a file. */
function nextPress(): Promise<void> {
  return new Promise((resolve) => {
    const pressed = () => setTimeout(resolve);
    window.addEventListener('click', pressed, { capture: true, once: true });
  });
}

/** An open page asks our own server for pushes to this device. Whoever knows the device's name can read them. */
export async function devicePushToken(address: string): Promise<string> {
  // Accounts that ask at once mustn't each make a name: this page listens to one.
  naming ??= deviceName().finally(() => (naming = null));
  const device = await naming;
  server = address.replace(/\/$/, '');
  if (!polling) follow(device);
  return device;
}

export function setPushRule(rule: typeof isShown): void {
  isShown = rule;
}

/** A page that hears of a push decides by itself whether it is shown. */
export async function hidePushes(_isHidden: (data: PushRecord) => boolean): Promise<void> {}

export function onPush(listener: (data: PushRecord) => void): () => void {
  const call = (data: PushRecord) => listener(data);
  listeners.add(call);
  return () => void listeners.delete(call);
}

export function onPushTap(listener: (tap: Tap) => void): () => void {
  const call = (tap: Tap) => listener(tap);
  tapListeners.add(call);
  return () => void tapListeners.delete(call);
}

/** No tap starts a page. */
export async function lastPushTap(): Promise<Tap | null> {
  return null;
}

export async function runTaskOnPush(_task: string): Promise<void> {
  throw new Unavailable('Background tasks are');
}

/**
 * One tab asks for all: that which was in front last, since a hidden one would show what the user sees already. When it
 * closes, another one takes over.
 */
function follow(device: string): void {
  polling = true;
  const locks = (globalThis.navigator as Navigator | undefined)?.locks;
  if (!locks) return void poll(device, new AbortController().signal);
  let holder: AbortController | null = null;
  let queued: AbortController | null = null;

  function ask(options: LockOptions): void {
    const turn = new AbortController();
    const asked = locks!.request('kivo.push', options, () => {
      holder = turn;
      return poll(device, turn.signal);
    });
    asked.catch(() => {
      if (options.signal?.aborted) return;
      // This browser refuses locks.
      if (holder !== turn) return void poll(device, turn.signal);
      holder = null;
      turn.abort();
      wait();
    });
  }
  function wait(): void {
    queued = new AbortController();
    ask({ signal: queued.signal });
  }
  function take(): void {
    if (holder) return;
    queued?.abort();
    ask({ steal: true });
  }

  if (activity() === 'active') take();
  else wait();
  onActivity((now) => now === 'active' && take());
}

async function poll(device: string, signal: AbortSignal): Promise<void> {
  while (!signal.aborted) {
    try {
      const address = `${server}/dev/push?device=${device}&wait=${WAIT_S}`;
      const reply = await fetch(address, { cache: 'no-store', signal });
      if (!reply.ok) throw new Error(`status ${reply.status}`);
      const { pushes } = (await reply.json()) as { pushes: PushRecord[] };
      pushes.forEach(deliver);
    } catch {
      if (!signal.aborted) await new Promise((resolve) => setTimeout(resolve, PAUSE_AFTER_FAILURE_MS));
    }
  }
}

function deliver(data: PushRecord): void {
  for (const listener of [...listeners]) {
    try {
      listener(data);
    } catch (error) {
      console.warn('a push listener failed', error);
    }
  }
  if (isShown(data, activity() !== 'background')) show(data);
}

function show(data: PushRecord): void {
  if (typeof Notification === 'undefined' || Notification.permission !== 'granted') return;
  try {
    const notification = new Notification('Kivo', { body: summary(data) });
    notification.onclick = () => {
      window.focus();
      notification.close();
      const tap = { id: newDevice(), data };
      for (const listener of [...tapListeners]) listener(tap);
    };
  } catch {
    // Some browsers leave notifications to pages that are installed.
  }
}

/** The words of a notification: our own server's pushes carry data only, others bring their words along. */
function summary({ type, username, name }: PushRecord): string {
  if (type === 'group') return `New message in ${typeof name === 'string' && name ? name : 'a group'}`;
  if (type === 'dm' && typeof username === 'string') return `New message from ${username}`;
  return 'Something new for you';
}

/** Without secure storage each page has a name of its own. Old installs kept it in the plain store. */
async function deviceName(): Promise<string> {
  const plain = await kv.get(DEVICE_KEY);
  const kept = plain ?? (await secure.get(DEVICE_KEY).catch(() => null)) ?? newDevice();
  await secure.set(DEVICE_KEY, kept).catch(() => undefined);
  await kv.remove(DEVICE_KEY);
  return kept;
}

function newDevice(): string {
  return Array.from(randomBytes(24), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function toPermission(permission: NotificationPermission): Permission {
  return permission === 'default' ? 'undetermined' : permission;
}
