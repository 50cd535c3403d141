import type { IceServer } from '#/contract/services';
import * as kv from '#/platform/kv';
import { pageServer } from '#/platform/page';
import { dropSecret, getSecret, putSecret } from './tokenStore';

interface TurnEntry {
  url: string | null;
  username: string | null;
  credential: string | null;
}

const SERVER_KEY = 'morvex.serverUrl';
const NAME_KEY = 'morvex.displayName';
const TURN_KEY = 'morvex.turn';
const RELAY_WAIT_MS = 4_000;
const NO_TURN: TurnEntry = { url: null, username: null, credential: null };

// Settings of the build. Expo puts their values in place of these names when it bundles. A phone that was built
// without a server gets one on the welcome page; until then the reserved name keeps passwords from strangers.
const NO_SERVER = 'https://api.kivo.invalid';
const namedServer = pageServer() ?? (process.env.EXPO_PUBLIC_SERVER_URL || null);
const STUN_HOSTS: string =
  process.env.EXPO_PUBLIC_STUN_HOSTS ||
  'stun.l.google.com:19302,stun1.l.google.com:19302,stun.relay.metered.ca:80';
const RELAY_HOST = process.env.EXPO_PUBLIC_RELAY_HOST || '';
const RELAY_SECRET = process.env.EXPO_PUBLIC_RELAY_SECRET || '';

export const SUPPORT_EMAIL = process.env.EXPO_PUBLIC_SUPPORT_EMAIL || 'support@kivo.example';
/** Where administrators file a confirmed case of child abuse. */
export const CHILD_SAFETY_SITE = process.env.EXPO_PUBLIC_CHILD_SAFETY_SITE || 'report.childsafety.example';
/** The address of the website, where the terms, the privacy policy and the public rules are read. */
export const WEB_HOST = webAddress(process.env.EXPO_PUBLIC_WEB_HOST || 'kivo.example');
const PROFILE_HOST = process.env.EXPO_PUBLIC_PROFILE_HOST || process.env.EXPO_PUBLIC_WEB_HOST || '';

export const DEFAULT_SERVER_URL = namedServer ?? NO_SERVER;
/** Neither a page nor the build names a server: that is up to the user. */
export const USER_NAMES_SERVER = namedServer === null;

/** The live address of the server. Read it at the moment of a request; it may change at any time. */
export let SERVER_URL = DEFAULT_SERVER_URL;
export let DISPLAY_NAME: string | null = null;

let userTurn = NO_TURN;
let serverRelays: IceServer[] = [];

/** Counts the servers that the app has had since its start. A server keeps its number when only its address changes. */
let server = 0;
/** By token: the server of each session that calls were made for. */
const serverOf = new Map<string, number>();

/** Where everybody can read profiles: at the server itself, unless a website shows them. */
export function profileAddress(username: string): string {
  return PROFILE_HOST ? `${webAddress(PROFILE_HOST)}/@${username}` : serverAddress(`/@${username}`);
}

export function serverAddress(path: string): string {
  return SERVER_URL.replace(/\/$/, '') + path;
}

/** Where a session's call goes. Throws when the app has left the session's server: work may still go on for it. */
export function sessionAddress(path: string, token: string): string {
  const own = serverOf.get(token) ?? server;
  serverOf.set(token, own);
  if (own !== server) throw new Error('Session expired. Log in again.');
  return serverAddress(path);
}

/** The app is about to take another server, which must hear of no session until now. */
export function leaveSessions(): void {
  server += 1;
}

export async function loadServerUrl(): Promise<string> {
  try {
    const stored = await kv.get(SERVER_KEY);
    SERVER_URL = stored && isServerAddress(stored) ? stored : DEFAULT_SERVER_URL;
  } catch {
    // The address in force stays.
  }
  return SERVER_URL;
}

export async function setServerUrl(text: string): Promise<string> {
  const address = text.trim().replace(/\/$/, '');
  const accepted = isServerAddress(address);
  SERVER_URL = accepted ? address : DEFAULT_SERVER_URL;
  await keep(SERVER_KEY, accepted ? address : null);
  return SERVER_URL;
}

export async function loadDisplayName(): Promise<string | null> {
  const stored = await kv.get(NAME_KEY).catch(() => null);
  if (stored) DISPLAY_NAME = stored;
  return DISPLAY_NAME;
}

export async function setDisplayName(text: string): Promise<string | null> {
  DISPLAY_NAME = text.trim() || null;
  await keep(NAME_KEY, DISPLAY_NAME);
  return DISPLAY_NAME;
}

export async function setTurn(entry: Partial<TurnEntry>): Promise<IceServer[]> {
  userTurn = turnEntry(entry);
  const { url, username, credential } = userTurn;
  // The secret first: an older version's record, which is written over next, may hold the only copy of it.
  if (url && credential) await putSecret(TURN_KEY, credential);
  await keep(TURN_KEY, url ? JSON.stringify({ url, username }) : null);
  if (!url || !credential) await dropSecret(TURN_KEY);
  return iceServers();
}

/** Reads the user's relay and asks the server for relays of its own; `iceServers` has them afterwards. */
export async function loadIceConfig(token: string | null): Promise<IceServer[]> {
  await loadTurn();
  if (token) serverRelays = await askForRelays(token);
  return iceServers();
}

export function iceServers(): IceServer[] {
  const stun = { urls: STUN_HOSTS.split(',').map((host) => `stun:${host.trim()}`) };
  if (serverRelays.length > 0) return [stun, ...serverRelays];
  const { url, username, credential } = userTurn;
  if (url) return [stun, { urls: url, ...(username && { username }), ...(credential && { credential }) }];
  return [stun, ...builtInRelays()];
}

/** A relay without its credential makes a browser refuse the whole list, so a build without one has none. */
function builtInRelays(): IceServer[] {
  if (!RELAY_HOST || !RELAY_SECRET) return [];
  const access = { username: RELAY_SECRET, credential: RELAY_SECRET };
  return [':80', ':443', ':443?transport=tcp'].map((port) => ({
    urls: `turn:${RELAY_HOST}${port}`,
    ...access,
  }));
}

async function loadTurn(): Promise<void> {
  try {
    const text = await kv.get(TURN_KEY);
    if (!text) return;
    const stored = turnEntry(JSON.parse(text) as Partial<TurnEntry>);
    if (stored.credential) await setTurn(stored);
    else userTurn = { ...stored, credential: (await getSecret(TURN_KEY)) || null };
  } catch {
    // The entry in force stays.
  }
}

async function askForRelays(token: string): Promise<IceServer[]> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), RELAY_WAIT_MS);
  try {
    const reply = await fetch(sessionAddress('/turn/credentials', token), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ token }),
      signal: abort.signal,
    });
    const { servers } = (await reply.json()) as { servers?: unknown };
    return Array.isArray(servers) ? (servers as IceServer[]) : [];
  } catch {
    return [];
  } finally {
    clearTimeout(timer);
  }
}

function turnEntry({ url, username, credential }: Partial<TurnEntry>): TurnEntry {
  return { url: url || null, username: username || null, credential: credential || null };
}

function webAddress(host: string): string {
  return (/^https?:\/\//i.test(host) ? host : `https://${host}`).replace(/\/$/, '');
}

export function isServerAddress(text: string): boolean {
  return /^https?:\/\/[^\s/$.?#]\S*$/i.test(text);
}

async function keep(key: string, value: string | null): Promise<void> {
  await (value === null ? kv.remove(key) : kv.set(key, value)).catch(() => undefined);
}
