import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { mkdirSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import type { MediaKind } from '#/contract/media';
import type { Db } from '../db';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import type { Settings } from '../settings';
import { createTurns } from '../turns';
import { cropPicture, MOST_POINTS, type Crop } from './crop';
import { removeGone, removeLater } from './gone';
import { forgetPlace } from './place';
import { sniff } from './sniff';
import { hasFfmpeg, takePoster } from './video';

export interface MediaFile {
  id: string;
  owner_id: string;
  kind: MediaKind;
  type: string;
  size: number;
  /** Width by height. */
  aspect: number | null;
  duration_s: number | null;
  poster_id: string | null;
  created_at: number;
}

type Found = Pick<MediaFile, 'kind' | 'type'>;
type Looks = Pick<MediaFile, 'aspect' | 'duration_s' | 'poster_id'>;

export type Media = ReturnType<typeof createMedia>;

const FOLDER = 'media';
const LEFTOVER_MS = 3_600_000;
const UNKNOWN_LOOKS: Looks = { aspect: null, duration_s: null, poster_id: null };

/** Finished uploads are looked at in turn: somebody who sends hundreds at once holds up nobody else's. */
const inTurn = createTurns(4, 2);

/** Uploaded files, under ids that can't be guessed. A file is there as a whole or not at all. */
export function createMedia(db: Db, settings: Pick<Settings, 'data'>) {
  const folder = join(settings.data, FOLDER);
  const unfinished = join(settings.data, 'uploads');
  mkdirSync(folder, { recursive: true });
  mkdirSync(unfinished, { recursive: true });
  removeLeftovers(unfinished);
  removeGone({ db, settings });
  const secret = keySecret(db);

  const media = {
    /** Where a file may be written before it is added. What a killed server leaves there goes later. */
    newPath: () => join(unfinished, newId()),

    /**
     * Takes the file at the path for the owner, after a look at what it is. The path is free afterwards. With a
     * `signal` nothing is kept once nobody waits for it.
     */
    async add(
      ownerId: string,
      path: string,
      { crop = null, signal }: { crop?: Crop | null; signal?: AbortSignal } = {},
    ): Promise<MediaFile> {
      const cut = media.newPath();
      try {
        if (crop) {
          if (sniff(path)?.kind !== 'image') refuse(400, 'Only a picture can be cut');
          await refuseHuge(path);
          await cropPicture(path, cut, crop, ownerId, signal).catch(unreadable);
        }
        return await keep(ownerId, crop ? cut : path, signal);
      } finally {
        await Promise.all([rm(path, { force: true }), rm(cut, { force: true })]);
      }
    },

    byId: (id: string) => db.get<MediaFile>('SELECT * FROM media WHERE id = ?', id),

    /** The caller's own upload of one of the kinds, or a refusal. */
    own(ownerId: string, id: string, ...kinds: MediaKind[]): MediaFile {
      const file = media.byId(id);
      if (!file || file.owner_id !== ownerId) refuse(404, "That upload isn't there any more");
      if (!kinds.includes(file.kind)) refuse(400, `That file isn't ${kinds.map(withArticle).join(' or ')}`);
      return file;
    },

    path: (file: Pick<MediaFile, 'id'>) => join(folder, file.id),

    /** Files go once the call has done its work. */
    remove(ids: string[]): void {
      const list = JSON.stringify(ids);
      const files = db.all<{ id: string }>(
        'SELECT id FROM media WHERE id IN (SELECT value FROM json_each(?))',
        list,
      );
      db.run('DELETE FROM media WHERE id IN (SELECT value FROM json_each(?))', list);
      removeLater(
        { db, settings },
        files.map((file) => join(FOLDER, file.id)),
      );
    },

    /** Everything that a person ever uploaded, but for what must be kept. */
    removeAllOf(ownerId: string, kept: string[] = []): void {
      media.remove(
        db
          .all<{ id: string }>('SELECT id FROM media WHERE owner_id = ?', ownerId)
          .map((file) => file.id)
          .filter((id) => !kept.includes(id)),
      );
    },

    /** The same text each time: the client builds its screens anew when it changes. */
    keyOf: (userId: string) => `${userId}.${sign(userId)}`,

    /** Whose key it is; null when it opens nothing. */
    viewerWith(key: unknown): string | null {
      if (typeof key !== 'string') return null;
      const [userId = '', signature = ''] = key.split('.');
      const right = Buffer.from(sign(userId));
      const given = Buffer.from(signature);
      if (right.length !== given.length || !timingSafeEqual(right, given)) return null;
      const isIn = db.get('SELECT 1 FROM accounts WHERE id = ? AND suspended_reason IS NULL', userId);
      return isIn ? userId : null;
    },
  };
  return media;

  function sign(userId: string): string {
    return createHmac('sha256', secret).update(userId).digest('base64url');
  }

  async function keep(ownerId: string, path: string, signal?: AbortSignal): Promise<MediaFile> {
    const { found, picture } = await inTurn(() => look(path), ownerId, signal);
    // A video has its own turns, which may take long.
    const isVideo = found.kind === 'video' && hasFfmpeg();
    const looks = isVideo ? await lookIntoVideo(ownerId, path, signal) : picture;
    signal?.throwIfAborted();
    // Of an account that was deleted while the file was on its way, nobody would ever remove the file.
    if (!db.get('SELECT 1 FROM accounts WHERE id = ?', ownerId))
      refuse(401, "That account isn't there any more");
    const file: MediaFile = {
      id: newId(),
      owner_id: ownerId,
      ...found,
      size: statSync(path).size,
      created_at: now(),
      ...looks,
    };
    // First, so that no file is ever there that no row knows.
    db.insert('media', { ...file });
    try {
      renameSync(path, media.path(file));
    } catch (error) {
      db.run('DELETE FROM media WHERE id = ?', file.id);
      throw error;
    }
    return file;
  }

  async function lookIntoVideo(ownerId: string, path: string, signal?: AbortSignal): Promise<Looks> {
    const picture = media.newPath();
    try {
      const { duration_s } = await takePoster(path, picture, ownerId, signal);
      const poster = await media.add(ownerId, picture, { signal });
      return { aspect: poster.aspect, duration_s, poster_id: poster.id };
    } catch {
      return UNKNOWN_LOOKS;
    } finally {
      await rm(picture, { force: true });
    }
  }
}

/** What the file is, and of a picture how it looks. */
async function look(path: string): Promise<{ found: Found; picture: Looks }> {
  const found = sniff(path);
  if (!found) refuse(415, "That kind of file can't be uploaded");
  await forgetPlace(path, found.type);
  if (found.kind !== 'image') return { found, picture: UNKNOWN_LOOKS };
  await refuseHuge(path);
  // The phone's own picture format needs a decoder that isn't everywhere.
  const aspect = await aspectOf(path).catch(found.type === 'image/heic' ? () => null : unreadable);
  return { found, picture: { ...UNKNOWN_LOOKS, aspect } };
}

/** Young files may belong to a server that is still running. */
function removeLeftovers(folder: string): void {
  for (const name of readdirSync(folder)) {
    const path = join(folder, name);
    const changed = statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
    if (Date.now() - changed > LEFTOVER_MS) rmSync(path, { force: true });
  }
}

/** Every phone that shows such a picture would have to hold all of it. */
async function refuseHuge(path: string): Promise<void> {
  const { width = 0, height = 0 } = await sharp(path)
    .metadata()
    .catch(() => ({}) as { width?: number; height?: number });
  if (width * height > MOST_POINTS) refuse(413, 'That picture is too large');
}

async function aspectOf(path: string): Promise<number> {
  const { autoOrient } = await sharp(path).metadata();
  return autoOrient.width / autoOrient.height;
}

function unreadable(): never {
  return refuse(400, "That picture can't be read");
}

function withArticle(kind: MediaKind): string {
  return kind === 'image' || kind === 'audio' ? `an ${kind} file` : `a ${kind}`;
}

function keySecret(db: Db): Buffer {
  db.run("INSERT OR IGNORE INTO secrets (name, value) VALUES ('media key', ?)", randomBytes(32));
  return db.get<{ value: Buffer }>("SELECT value FROM secrets WHERE name = 'media key'")!.value;
}
