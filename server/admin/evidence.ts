import { mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import type { ReportedContent } from '#/contract/admin';
import type { MediaSecret } from '#/contract/chat';
import { CHUNK, FILE_MAGIC, nonceOf, TAG_BYTES } from '#/shared/sealedFile';
import { contentItem, type ContentItem } from '../content';
import type { Core } from '../core';
import { now } from '../ids';
import { addName, besideOf, dropFiles, isThere, keepFiles, keptFor, keptPath } from '../media/kept';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { isChildSafety, itemOf, type ReportRow } from './reports';

const EXTENSION = /^(?:image|video|audio)\/([a-z0-9]{2,9})/;

/** What was reported, in the words that it had then, and whether it still stands. */
export function reportedContent(core: Core, report: ReportRow): ReportedContent {
  const { content, media } = core;
  const { kind, content_id: id, target_id } = report;
  const live = id === null ? null : (content.of(kind)?.find(id) ?? null);
  const item = itemOf(report) ?? live ?? contentItem(kind, { id: id ?? target_id, author_id: target_id }, {});
  const { author_id: _author, more_media: _more, media_secret: secret, ...told } = item;
  const isOpenCase = isChildSafety(report) && report.status === 'open';
  const isThere =
    item.media_id !== null &&
    (kind !== 'chat' || isOpenCase) &&
    (media.byId(item.media_id) !== undefined ||
      keptFor(core, report.id).some((file) => file.id === item.media_id));
  return {
    ...told,
    exists: kind === 'user' || live?.exists === true,
    caption: captionOf(item),
    text: kind === 'chat' ? report.words || item.text : item.text,
    media_id: isThere ? item.media_id : null,
    ...(secret && isOpenCase && { media_secret: secret }),
  };
}

/** With the words that lie over a photo or video: the console shows the text only where there is no caption. */
export function captionOf({ kind, caption, text }: ContentItem): string {
  const isLaidOver = kind === 'moment' || kind === 'story';
  return isLaidOver ? [caption, text].filter(Boolean).join('\n') : caption;
}

/** In characters: what a report keeps of a text. Layers can hold a whole megabyte. */
const TEXT_MOST = 20_000;

/** What a report keeps of what it is about. */
export function keptOf({ media }: Core, item: ContentItem): ContentItem {
  const { author_id, text, more_media = [] } = item;
  // A layer can name any file: somebody else's is no part of the case.
  const own = more_media.filter((id) => media.byId(id)?.owner_id === author_id);
  return { ...item, text: text.slice(0, TEXT_MOST), more_media: own };
}

/** The files of what was reported. */
export function filesOf(core: Core, item: ContentItem): string[] {
  const { media } = core;
  const { media_id, poster_id, more_media: own = [] } = keptOf(core, item);
  const posters = [media_id, ...own].map((id) => (id === null ? null : media.byId(id)?.poster_id));
  return [media_id, poster_id, ...own, ...posters].flatMap((id) => id ?? []);
}

/**
 * Saves all that a report is about in a folder of its own, to be handed on. Measures may only follow once it is saved.
 */
export async function saveIncident(core: Core, report: ReportRow, me: Account): Promise<void> {
  const { db, content, media, settings } = core;
  const folder = join(settings.data, 'incidents', report.id);
  const live = report.content_id === null ? null : (content.of(report.kind)?.find(report.content_id) ?? null);
  const item = itemOf(report) ?? live;
  const shots = JSON.parse(report.shots) as string[];
  const incident = { ...report, item, shots, escalated_by: me.username, at: now() };
  try {
    await mkdir(folder, { recursive: true, mode: 0o700 });
    // A report that was dismissed before has lost its kept files, but the post itself may still have them.
    const files = [item, live].flatMap((each) => (each ? filesOf(core, each) : []));
    db.write(() => keepFiles(core, report.id, files));
    for (const file of keptFor(core, report.id)) {
      const from = [keptPath(core, file), media.path(file)].find(isThere);
      // No later try would find it either.
      if (!from) continue;
      const secret = file.id === item?.media_id ? item.media_secret : undefined;
      const to = join(folder, file.id + extensionOf(secret?.mime ?? file.type));
      // With a wrong key the file is handed on sealed, as it was sent.
      const isOpened = secret && (await openSealed(from, to, secret).catch(isNoDiskFault));
      if (!isOpened) addName(from, to);
    }
    for (const shot of shots) {
      const file = media.byId(shot);
      if (file && isThere(media.path(file)))
        addName(media.path(file), join(folder, `screenshot-${file.id}${extensionOf(file.type)}`));
    }
    await writeFile(join(folder, 'report.json'), JSON.stringify(incident, null, 2), { mode: 0o600 });
  } catch (error) {
    console.error(`The incident of report ${report.id} can't be saved:`, error);
    // A report that was dismissed keeps nothing.
    if (report.status !== 'open') db.write(() => dropFiles(core, report.id));
    refuse(500, "The incident report couldn't be saved, so nothing was done. Try again.");
  }
}

function extensionOf(type: string): string {
  const name = EXTENSION.exec(type)?.[1];
  return name ? `.${name}` : '';
}

function isNoDiskFault(error: NodeJS.ErrnoException): false {
  if (error.code === undefined) return false;
  throw error;
}

async function openSealed(from: string, to: string, secret: MediaSecret): Promise<true> {
  const beside = besideOf(to);
  try {
    await writeOpened(from, beside, secret);
    await rename(beside, to);
    return true;
  } finally {
    await rm(beside, { force: true });
  }
}

/** Piece by piece, so that nobody waits for a long video. */
async function writeOpened(from: string, to: string, { mk, mp }: MediaSecret): Promise<void> {
  const [key, prefix] = [mk, mp].map((text) => Buffer.from(text, 'base64')) as [Buffer, Buffer];
  const sealed = await open(from, 'r');
  const plain = await open(to, 'wx', 0o600);
  try {
    const stored = CHUNK + TAG_BYTES;
    const chunks = Math.max(1, Math.ceil(((await sealed.stat()).size - FILE_MAGIC.length) / stored));
    for (let index = 0; index < chunks; index += 1) {
      const { buffer, bytesRead } = await sealed.read(
        Buffer.alloc(stored),
        0,
        stored,
        FILE_MAGIC.length + index * stored,
      );
      const cipher = xchacha20poly1305(key, nonceOf(prefix, index, chunks));
      await plain.write(cipher.decrypt(buffer.subarray(0, bytesRead)));
      await nextTurn();
    }
  } finally {
    await Promise.all([sealed.close(), plain.close()]);
  }
}
