import { open } from 'node:fs/promises';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { clearPhoto, clearVideoNotes } from '#/shared/forgetPlaces';
import { notesOfVideo } from './sniff';

const PHOTOS = ['image/jpeg', 'image/png', 'image/webp', 'image/heic', 'image/avif'];
const VIDEOS = ['video/mp4', 'video/quicktime'];
/** Some phones write a photo's notes behind its picture. */
const NOTES_WITHIN = 16 * 1024 * 1024;
/** Of a video's notes so much is looked at in one go, and a little of the next piece: a place may begin here. */
const PIECE = 1024 * 1024;
const OVERLAP = 64 * 1024;

/** Strangers who see a photo or video must not find its author's home. */
export async function forgetPlace(path: string, type: string): Promise<void> {
  const isPhoto = PHOTOS.includes(type);
  if (!isPhoto && !VIDEOS.includes(type)) return;
  const file = await open(path, 'r+');
  const clear = async (at: number, length: number) => {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, at);
    const isChanged = await (isPhoto ? clearPhoto : clearVideoNotes)(buffer.subarray(0, bytesRead), nextTurn);
    if (isChanged) await file.write(buffer, 0, bytesRead, at);
  };
  try {
    if (isPhoto) return await clear(0, Math.min((await file.stat()).size, NOTES_WITHIN));
    for (const { at, length } of notesOfVideo(path)) {
      for (let from = 0; from < length; from += PIECE) {
        await clear(at + from, Math.min(PIECE + OVERLAP, length - from));
      }
    }
  } finally {
    await file.close();
  }
}
