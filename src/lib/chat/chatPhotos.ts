import { deleteDocument, keepDocument } from '#/platform/files';
import * as kv from '#/platform/kv';
import { changeText } from '../keepText';
import { createStore, useStore } from '../store';

/** How a photo lies behind a chat. */
export interface ChatPhotoPlacement {
  /** Its shift, in parts of the box. */
  tx: number;
  ty: number;
  /** 1 covers the box. */
  s: number;
  /** Degrees. */
  r: number;
}

export interface PickedChatPhoto {
  uri: string;
  /** Of the picture, in pixels. */
  w: number;
  h: number;
}

/** A photo of this phone behind a chat. Nobody else ever sees it. */
export interface ChatPhoto extends PickedChatPhoto, ChatPhotoPlacement {}

type Table = Readonly<Record<string, ChatPhoto>>;

const KEY = 'kivo.chatPhotoThemes.v1';
const OWN_FILE = 'chatbg_';

/** The accounts of a phone share their photos. */
export const chatPhotoKey = {
  dm: (userId: string | null | undefined) => (userId ? `u:${userId}` : null),
  group: (groupId: string | null | undefined) => (groupId ? `g:${groupId}` : null),
};

const table = createStore<Table>({});
/** Photos that were set before the stored table was read win over it; null for one that was taken off. */
let early: Map<string, ChatPhoto | null> | null = new Map();
/** By chat: the newest change. A copy that is still being made for an older one is thrown away. */
const newest = new Map<string, object>();

const loading = kv
  .get(KEY)
  .catch(() => null)
  .then((text) => {
    table.set(merged(parse(text), early ?? new Map()));
    early = null;
  });

function parse(text: string | null): Table {
  try {
    return (JSON.parse(text ?? '{}') as Table | null) ?? {};
  } catch {
    return {};
  }
}

function merged(stored: Table, changes: Map<string, ChatPhoto | null>): Table {
  const entries = new Map<string, ChatPhoto | null>(Object.entries(stored));
  for (const [key, photo] of changes) entries.set(key, photo);
  return Object.fromEntries([...entries].filter((entry): entry is [string, ChatPhoto] => entry[1] !== null));
}

function put(key: string, photo: ChatPhoto | null): void {
  early?.set(key, photo);
  const change = new Map([[key, photo]]);
  table.set((held) => merged(held, change));
  changeText(KEY, (text) => JSON.stringify(merged(parse(text), change))).catch(() => undefined);
}

/** Older versions kept them under the other one's username. */
const OLD_KEY = 'dm:';

/** Moves these photos to user ids, where it is known whose name it was. */
export async function moveOldPhotos(idOf: (name: string) => string | undefined): Promise<void> {
  await loading;
  for (const [key, photo] of Object.entries(table.get())) {
    const moved = key.startsWith(OLD_KEY) && chatPhotoKey.dm(idOf(key.slice(OLD_KEY.length)));
    if (!moved) continue;
    if (!getChatPhoto(moved)) put(moved, photo);
    put(key, null);
  }
}

export function getChatPhoto(key: string | null): ChatPhoto | null {
  const photos = table.get();
  return key && Object.hasOwn(photos, key) ? (photos[key] ?? null) : null;
}

export function useChatPhoto(key: string | null): ChatPhoto | null {
  return useStore(table, () => getChatPhoto(key));
}

/** Shows at once; the phone's own copy takes its place when it is made. */
export async function setChatPhoto(
  key: string | null,
  photo: PickedChatPhoto | null,
  { tx, ty, s, r }: ChatPhotoPlacement,
): Promise<void> {
  if (!key || !photo) return;
  const before = getChatPhoto(key);
  const placed = { uri: photo.uri, w: photo.w, h: photo.h, tx, ty, s, r };
  put(key, placed);
  // The same photo was only moved or scaled. A copy that is still being made gets this place.
  if (before?.uri === photo.uri) return;

  const change = {};
  newest.set(key, change);
  const name = `${OWN_FILE}${key.replace(/[^a-z0-9]/gi, '_')}_${Date.now()}.jpg`;
  const uri = await keepDocument(photo.uri, name).catch(() => photo.uri);
  const held = getChatPhoto(key);
  if (held && newest.get(key) === change) put(key, { ...held, uri });
  else drop(uri);
  if (before) drop(before.uri);
}

export function clearChatPhoto(key: string | null): void {
  const held = getChatPhoto(key);
  if (!key || !held) return;
  newest.delete(key);
  put(key, null);
  drop(held.uri);
}

/** Only copies of our own, never a file of the photo library. */
function drop(uri: string): void {
  if (uri.includes(OWN_FILE)) deleteDocument(uri).catch(() => undefined);
}
