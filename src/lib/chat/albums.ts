import type { ChatRow } from './conversation/types';

export const ALBUM_MAX = 10;
export const ALBUM_LIMIT_TEXT = 'You can only select up to 10 images at a time';

/** The album, the picture's index and the number of pictures. */
const TAG = /^([^:]+):(\d+):(\d+)$/;
/** So long after its newest picture an album waits for those that are still missing. */
const ARRIVES_WITHIN_S = 90;

/** Pictures that were picked together, as one row shows them. */
export interface ChatAlbum {
  /** Of the album and its sender. */
  key: string;
  id: string;
  /** How many pictures were sent. */
  n: number;
  /** Those that are there, in their order. */
  items: ChatRow[];
  /** How many places it draws: also those of pictures that are still to come. */
  slots: number;
}

export interface AlbumRow extends ChatRow {
  /** Only on the row that stands for a whole album. It has the fields of the first picture. */
  album?: ChatAlbum;
}

interface Place {
  id: string;
  i: number;
  n: number;
}

export function newAlbumId(): string {
  const part = () => Math.random().toString(36).slice(2, 8);
  return `${part()}${part()}${Date.now().toString(36)}`
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, 16)
    .padEnd(8, '0');
}

/** What a picture carries along: the album, its place there, and the number of pictures. */
export function albumTag(id: string, index: number, count: number): string {
  return `${id}:${index}:${count}`;
}

export function albumOf({ kind, unsent, pmeta }: ChatRow): Place | null {
  const tag: unknown = pmeta?.alb;
  if (kind !== 'image' || unsent || typeof tag !== 'string') return null;
  const [, id = '', index, count] = TAG.exec(tag) ?? [];
  const [i, n] = [Number(index), Number(count)];
  return n >= 2 && n <= ALBUM_MAX && i < n ? { id, i, n } : null;
}

/** One row for each album, where its first picture stands. Takes and answers rows oldest first. */
export function collapseAlbums(rows: ChatRow[], now = Date.now() / 1000): AlbumRow[] {
  if (!rows.some(albumOf)) return rows;
  const albums = new Map<string, { place: Place; items: Map<number, ChatRow> }>();
  const places: (ChatRow | string)[] = [];
  for (const row of rows) {
    const place = albumOf(row);
    if (!place) {
      places.push(row);
      continue;
    }
    // Own pictures on their way don't name their sender yet.
    const sender = row.from === 'me' ? '' : (row.sender?.user_id ?? '');
    const key = `${row.from}|${sender}|${place.id}`;
    const album = albums.get(key) ?? { place, items: new Map<number, ChatRow>() };
    if (!albums.has(key)) places.push(key);
    albums.set(key, album);
    const held = album.items.get(place.i);
    // A picture that has arrived takes the place of its copy on the way.
    if (!held || (held.state === 'sending' && row.state !== 'sending')) album.items.set(place.i, row);
  }
  return places.flatMap((place) => {
    if (typeof place !== 'string') return [place];
    const album = albums.get(place);
    return album ? [albumRow(place, album.place, album.items, now)] : [];
  });
}

/** When (in seconds) one of these albums stops waiting for pictures that are missing. */
export function firstWaitOver(rows: AlbumRow[]): number {
  const waiting = rows.flatMap(({ album }) =>
    album && album.items.length < album.slots ? [album.items] : [],
  );
  return Math.min(...waiting.map((items) => newestOf(items) + ARRIVES_WITHIN_S));
}

/** For an open album: it follows its pictures while they settle or arrive. */
export function findAlbum(rows: AlbumRow[], key: string | null): ChatAlbum | null {
  return (key && rows.find(({ album }) => album?.key === key)?.album) || null;
}

/** The messages that a row stands for. */
export function membersOf(row: AlbumRow): ChatRow[] {
  return row.album?.items ?? [row];
}

function albumRow(key: string, { id, n }: Place, byIndex: Map<number, ChatRow>, now: number): AlbumRow {
  const items = [...byIndex].sort(([one], [other]) => one - other).map(([, row]) => row);
  const first = items[0] as ChatRow;
  const arriving = items.length < n && now < newestOf(items) + ARRIVES_WITHIN_S;
  if (items.length < 2 && !arriving) return first;
  const { state: _, ...fields } = first;
  const state = (['failed', 'sending'] as const).find((each) => items.some((item) => item.state === each));
  const album = { key, id, n, items, slots: arriving ? n : items.length };
  return { ...fields, _key: `album|${key}`, ...(state && { state }), album };
}

function newestOf(items: ChatRow[]): number {
  return Math.max(...items.map((row) => row.created_at || 0));
}
