import { open } from 'node:fs/promises';
import { mp4Index } from './sniff';

const PHOTOS = ['image/jpeg', 'image/webp', 'image/heic', 'image/avif'];
/** Some phones write a photo's notes behind its picture. */
const NOTES_WITHIN = 16 * 1024 * 1024;
/** Numbers follow with their lowest or their highest byte first. */
const BEGINNINGS = ['II*\0', 'MM\0*'];
/** In one file; each of its pictures may have some. */
const NOTES_MOST = 100;
const NOTES_LONGEST = 64 * 1024;
/** In one list; cameras write about thirty. */
const FIELDS_MOST = 100;
const GPS = 0x8825;
/** The fields of a place have the lowest numbers of all. */
const LAST_OF_PLACE = 0x1f;
const VALUE_LONGEST = 1000;
/** Of one value of each kind, in bytes. */
const SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];
/** As in "+48.8577+002.2950/", with or without a height and what it is measured by. */
const COORDINATES = /[+-]\d\d(\.\d+)?[+-]\d{3}(\.\d+)?([+-]\d+(\.\d+)?)?(CRS\w{1,20})?\//g;
/** Or as numbers, in a box of their own: a name, then longitude, latitude and height. */
const PLACE_BOX = /loci\0{4}[^]{2}[^\0]*\0[^]{13}/g;

/** Cameras note where a photo or video was taken. Strangers who see it must not find its author's home. */
export async function forgetPlace(path: string, type: string): Promise<void> {
  const file = await open(path, 'r+');
  try {
    if (PHOTOS.includes(type)) {
      const length = Math.min((await file.stat()).size, NOTES_WITHIN);
      const { buffer } = await file.read(Buffer.alloc(length), 0, length, 0);
      for (const { at, notes } of notesIn(buffer)) {
        if (clearPlace(notes)) await file.write(notes, 0, notes.length, at);
      }
    }
    if (type === 'video/mp4' || type === 'video/quicktime') {
      const index = mp4Index(path);
      const notes = index?.bytes.toString('latin1') ?? '';
      const cleared = notes
        .replace(COORDINATES, (place) => ' '.repeat(place.length))
        .replace(PLACE_BOX, (place) => 'free'.padEnd(place.length, '\0'));
      if (index && cleared !== notes) await file.write(cleared, index.offset, 'latin1');
    }
  } finally {
    await file.close();
  }
}

function notesIn(photo: Buffer): { at: number; notes: Buffer }[] {
  return BEGINNINGS.flatMap((beginning) => {
    const found = [];
    for (let at = photo.indexOf(beginning); at >= 0 && found.length < NOTES_MOST;) {
      found.push({ at, notes: photo.subarray(at, at + NOTES_LONGEST) });
      at = photo.indexOf(beginning, at + 4);
    }
    return found;
  });
}

/** Leaves an empty list of the place; all else stays where it is. Answers whether there was something to clear. */
function clearPlace(notes: Buffer): boolean {
  const isLittle = notes[0] === 0x49;
  const number = (at: number, size: number) => {
    if (at + size > notes.length) return 0;
    return isLittle ? notes.readUIntLE(at, size) : notes.readUIntBE(at, size);
  };
  const fieldsAt = (list: number) =>
    Array.from({ length: Math.min(number(list, 2), FIELDS_MOST) }, (_, index) => list + 2 + 12 * index);

  const gps = fieldsAt(number(4, 4)).find((field) => number(field, 2) === GPS);
  if (gps === undefined) return false;
  const list = number(gps + 8, 4);
  const fields = fieldsAt(list);
  const [first] = fields;
  // Some programs move the list and leave the old address: there may be anything, even the picture.
  if (first === undefined || number(first, 2) > LAST_OF_PLACE) return false;
  for (const field of fields) {
    const size = (SIZES[number(field + 2, 2)] ?? 0) * number(field + 4, 4);
    const value = number(field + 8, 4);
    if (size > 4) notes.subarray(value, value + Math.min(size, VALUE_LONGEST)).fill(0);
  }
  notes.subarray(list, list + 2 + 12 * fields.length).fill(0);
  return true;
}
