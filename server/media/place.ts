import { open } from 'node:fs/promises';
import { mp4Index } from './sniff';

/** A photo's notes lie before its picture. */
const NOTES_WITHIN = 256 * 1024;
const GPS = 0x8825;
/** In one list; cameras write about thirty. */
const NOTES_MOST = 100;
/** Of one value of each kind, in bytes. */
const SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];
/** As in "+48.8577+002.2950/", with or without a height. */
const COORDINATES = /[+-]\d\d(\.\d+)?[+-]\d{3}(\.\d+)?([+-]\d+(\.\d+)?)?\//g;

/** Cameras note where a photo or video was taken. Strangers who see it must not find its author's home. */
export async function forgetPlace(path: string, type: string): Promise<void> {
  const file = await open(path, 'r+');
  try {
    if (type === 'image/jpeg') {
      const { buffer, bytesRead } = await file.read(Buffer.alloc(NOTES_WITHIN), 0, NOTES_WITHIN, 0);
      const head = buffer.subarray(0, bytesRead);
      if (clearPhoto(head)) await file.write(head, 0, head.length, 0);
    }
    if (type === 'video/mp4' || type === 'video/quicktime') {
      const index = mp4Index(path);
      const notes = index?.bytes.toString('latin1') ?? '';
      const cleared = notes.replace(COORDINATES, (place) => ' '.repeat(place.length));
      if (index && cleared !== notes) await file.write(cleared, index.offset, 'latin1');
    }
  } finally {
    await file.close();
  }
}

/** Answers whether there was something to clear. */
function clearPhoto(photo: Buffer): boolean {
  const start = photo.indexOf('Exif\0\0') + 6;
  if (start < 6) return false;
  const notes = photo.subarray(start);
  const isLittle = notes.toString('latin1', 0, 2) === 'II';
  const short = (at: number) => (isLittle ? notes.readUInt16LE(at) : notes.readUInt16BE(at));
  const long = (at: number) => (isLittle ? notes.readUInt32LE(at) : notes.readUInt32BE(at));
  const list = (at: number) =>
    Array.from({ length: Math.min(short(at), NOTES_MOST) }, (_, i) => at + 2 + 12 * i);
  try {
    const gps = list(long(4)).find((note) => short(note) === GPS);
    if (gps === undefined) return false;
    for (const note of list(long(gps + 8))) {
      const size = (SIZES[short(note + 2)] ?? 0) * long(note + 4);
      const at = size > 4 ? long(note + 8) : note + 8;
      notes.fill(0, at, at + size);
    }
    return true;
  } catch (error) {
    // Such notes can be read by nobody.
    if (error instanceof RangeError) return false;
    throw error;
  }
}
