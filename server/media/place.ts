import { open } from 'node:fs/promises';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { clearPhoto, clearVideoNotes } from '#/lib/forgetPlaces';
import { notesOfVideo } from './sniff';

const PHOTOS = ['image/jpeg', 'image/png', 'image/webp', 'image/heic', 'image/avif'];
const VIDEOS = ['video/mp4', 'video/quicktime'];
/** Some phones write a photo's notes behind its picture. */
const NOTES_WITHIN = 16 * 1024 * 1024;

/** Strangers who see a photo or video must not find its author's home. */
export async function forgetPlace(path: string, type: string): Promise<void> {
  const isPhoto = PHOTOS.includes(type);
  const parts = isPhoto ? [{ at: 0, length: NOTES_WITHIN }] : VIDEOS.includes(type) ? notesOfVideo(path) : [];
  const clear = isPhoto ? clearPhoto : clearVideoNotes;
  const file = await open(path, 'r+');
  try {
    for (const { at, length } of parts) {
      const size = Math.min((await file.stat()).size - at, length);
      const { buffer, bytesRead } = await file.read(Buffer.alloc(size), 0, size, at);
      if (await clear(buffer.subarray(0, bytesRead), nextTurn)) await file.write(buffer, 0, bytesRead, at);
    }
  } finally {
    await file.close();
  }
}
