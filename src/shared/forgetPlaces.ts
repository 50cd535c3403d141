// Cameras note where a photo or video was taken. Whoever gets it must not find its author's home: what says the place
// is overwritten where it stands, and all else, such as how a photo is turned, stays as it is.

/** Lets others have their turn: long files take a while. */
type Pause = () => Promise<void>;

interface Part {
  at: number;
  length: number;
}

const STEP = 64 * 1024;
const LONGEST_TURN_MS = 5;

const PNG = '\x89PNG\r\n\x1a\n';
/** Chunks with notes. A checksum stands behind each chunk. */
const PNG_NOTES = new Set(['eXIf', 'iTXt', 'tEXt', 'zTXt']);
/** These chunks hold a camera's notes as digits, or packed: the place can't be told from the rest. */
const PNG_PACKED = /^(.TXtRaw profile type \w+\0|zTXtXML:com\.adobe\.xmp\0|iTXtXML:com\.adobe\.xmp\0\x01)/;

const PICTURE_BRANDS = ['avif', 'heic', 'heix', 'mif1'];
const VIDEO_BOXES = ['ftyp', 'moov', 'mdat', 'wide', 'free'];
/** Those that describe a video; the others hold its pictures and sound. */
const NOTE_BOXES = new Set(['moov', 'meta', 'udta', 'uuid']);
const NOTE_BOX_MOST = 32 * 1024 * 1024;
/** Every real file has a handful. */
const BOXES_MOST = 1000;

/** Lists of notes in one file; each of its pictures may have some. */
const LISTS_MOST = 100;
const LIST_LONGEST = 64 * 1024;
/** Fields in one list; cameras write about thirty. */
const FIELDS_MOST = 100;
const GPS = 0x8825;
/** The fields of a place have the lowest numbers of all. */
const LAST_OF_PLACE = 0x1f;
const VALUE_LONGEST = 1000;
/** Bytes of one value, by its kind. */
const SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];

/** As in `exif:GPSLatitude="48,51.46N"` or `<photoshop:City>Paris<`. */
const NAMED =
  /^:(GPS\w+|City|State|Country|CountryCode|CountryName|Location|LocationName|ProvinceState|Sublocation)(="|='|>)/;
const NAME_LONGEST = 40;
/** Photo programs write the same names here once more: records of a group, a number, a length and a text. */
const RECORDS = '8BIM\x04\x04';
/** From the city to the country. */
const PLACE_RECORDS = new Set([26, 27, 90, 92, 95, 100, 101]);
/** As in "+48.8577+002.2950/", with or without a height and what it is measured by. */
const COORDINATES = /^[+-](\d\d){1,3}(\.\d+)?[+-]\d(\d\d){1,3}(\.\d+)?([+-]\d+(\.\d+)?)?(CRS\w{1,20})?\//;
const COORDINATES_LONGEST = 60;
/** Coordinates in one part of a file: a file with more is made up. */
const PLACES_MOST = 1000;
/** Or as numbers, in a box of their own: a name, then longitude, latitude and height. */
const PLACE_BOX = 'loci\0\0\0\0';
const PLACE_NAME_AT = 10;
const PLACE_NUMBERS = 13;

/** For a whole file of any kind. */
export async function forgetPlaces(file: Uint8Array, pause: Pause): Promise<void> {
  const box = textAt(file, 4, 4);
  const isVideo = VIDEO_BOXES.includes(box) && !PICTURE_BRANDS.includes(textAt(file, 8, 4));
  if (!isVideo) return void (await clearPhoto(file, pause));
  for (const { at, length } of noteParts(file.length, (from, size) => file.subarray(from, from + size))) {
    await clearVideoNotes(file.subarray(at, at + length), pause);
  }
}

/** Answers whether there was something to clear. */
export async function clearPhoto(photo: Uint8Array, pause: Pause): Promise<boolean> {
  if (textAt(photo, 0, PNG.length) !== PNG) return clearNotes(photo, pause);
  let isChanged = false;
  const breathe = inTurns(pause);
  for (let at = PNG.length; at + 12 <= photo.length;) {
    const length = numberAt(photo, at, 4);
    const end = at + 8 + length;
    if (end + 4 > photo.length) break;
    const chunk = photo.subarray(at + 4, end);
    if (PNG_NOTES.has(textAt(photo, at + 4, 4)) && (await clearChunk(chunk, pause))) {
      isChanged = true;
      new DataView(photo.buffer, photo.byteOffset).setUint32(end, sumOf(chunk));
    }
    at = end + 4;
    await breathe();
  }
  return isChanged;
}

export async function clearVideoNotes(notes: Uint8Array, pause: Pause): Promise<boolean> {
  let isChanged = await clearNotes(notes, pause);
  let places = 0;
  const clearCoordinates = (at: number) => {
    if (places > PLACES_MOST || !isDigit(notes[at + 1]) || !isDigit(notes[at + 2])) return;
    const found = COORDINATES.exec(textAt(notes, at, COORDINATES_LONGEST))?.[0];
    if (!found) return;
    notes.fill(0x20, at, at + found.length);
    places += 1;
    isChanged = true;
  };
  await eachSign(notes, '+', clearCoordinates, pause);
  await eachSign(notes, '-', clearCoordinates, pause);
  await eachSign(
    notes,
    'l',
    (at) => {
      if (notes[at + 1] !== 0x6f || textAt(notes, at, PLACE_BOX.length) !== PLACE_BOX) return;
      const nameEnd = notes.subarray(at, at + VALUE_LONGEST).indexOf(0, PLACE_NAME_AT);
      if (nameEnd < 0) return;
      notes.fill(0, at, at + nameEnd + 1 + PLACE_NUMBERS);
      notes.set([...'free'].map(codeOf), at);
      isChanged = true;
    },
    pause,
  );
  return isChanged;
}

/** Where a video says something about itself. */
export function noteParts(size: number, read: (at: number, length: number) => Uint8Array): Part[] {
  const parts: Part[] = [];
  let at = 0;
  for (let boxes = 0; boxes < BOXES_MOST && at + 16 <= size; boxes += 1) {
    const head = read(at, 16);
    const short = numberAt(head, 0, 4);
    const length = short === 1 ? numberAt(head, 8, 4) * 2 ** 32 + numberAt(head, 12, 4) : short || size - at;
    if (length < 8) break;
    if (NOTE_BOXES.has(textAt(head, 4, 4))) {
      parts.push({ at, length: Math.min(length, size - at, NOTE_BOX_MOST) });
    }
    at += length;
  }
  return parts;
}

async function clearChunk(chunk: Uint8Array, pause: Pause): Promise<boolean> {
  const packed = PNG_PACKED.exec(textAt(chunk, 0, 100))?.[0];
  if (!packed) return clearNotes(chunk, pause);
  chunk.set([...'tEXt'].map(codeOf));
  chunk.fill(0x20, packed.indexOf('\0') + 1);
  return true;
}

/** What cameras and programs write into any kind of file. */
async function clearNotes(notes: Uint8Array, pause: Pause): Promise<boolean> {
  let isChanged = false;
  let lists = 0;
  await eachSign(
    notes,
    '*',
    (at) => {
      const isLittle = textAt(notes, at - 2, 4) === 'II*\0';
      if (!isLittle && textAt(notes, at - 3, 4) !== 'MM\0*') return;
      const start = at - (isLittle ? 2 : 3);
      if ((lists += 1) > LISTS_MOST) return;
      if (clearList(notes.subarray(start, start + LIST_LONGEST), isLittle)) isChanged = true;
    },
    pause,
  );
  await eachSign(
    notes,
    ':',
    (at) => {
      const first = notes[at + 1] ?? 0;
      if (first < 0x41 || first > 0x5a) return;
      const found = NAMED.exec(textAt(notes, at, NAME_LONGEST));
      if (!found) return;
      const from = at + found[0].length;
      const mark = found[2] === '>' ? '<' : found[2]!.slice(1);
      const length = notes.subarray(from, from + VALUE_LONGEST).indexOf(codeOf(mark));
      if (length <= 0) return;
      notes.fill(0x20, from, from + length);
      isChanged = true;
    },
    pause,
  );
  await eachSign(
    notes,
    '8',
    (at) => {
      if (notes[at + 1] !== 0x42 || textAt(notes, at, RECORDS.length) !== RECORDS) return;
      if (clearRecords(notes, at + RECORDS.length)) isChanged = true;
    },
    pause,
  );
  return isChanged;
}

/** Before the records stand a name, filled up to an even length, and how long they are together. */
function clearRecords(notes: Uint8Array, at: number): boolean {
  let isChanged = false;
  const sizeAt = at + 2 * Math.ceil((1 + (notes[at] ?? 0)) / 2);
  const end = Math.min(notes.length, sizeAt + 4 + numberAt(notes, sizeAt, 4));
  for (let record = sizeAt + 4; record + 5 <= end && notes[record] === 0x1c;) {
    const text = record + 5;
    const next = text + numberAt(notes, record + 3, 2);
    if (notes[record + 1] === 2 && PLACE_RECORDS.has(notes[record + 2]!)) {
      notes.fill(0x20, text, Math.min(next, end));
      isChanged = true;
    }
    record = next;
  }
  return isChanged;
}

/** Leaves an empty list of the place. Answers whether there was something to clear. */
function clearList(notes: Uint8Array, isLittle: boolean): boolean {
  const number = (at: number, size: number) => numberAt(notes, at, size, isLittle);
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

/** Visits each place where the sign stands. */
async function eachSign(
  bytes: Uint8Array,
  sign: string,
  visit: (at: number) => void,
  pause: Pause,
): Promise<void> {
  const code = codeOf(sign);
  const breathe = inTurns(pause);
  for (let from = 0; from < bytes.length; from += STEP) {
    const step = bytes.subarray(from, from + STEP);
    for (let at = step.indexOf(code); at >= 0; at = step.indexOf(code, at + 1)) visit(from + at);
    await breathe();
  }
}

function inTurns(pause: Pause): Pause {
  let since = Date.now();
  return async () => {
    if (Date.now() - since < LONGEST_TURN_MS) return;
    await pause();
    since = Date.now();
  };
}

const codeOf = (sign: string) => sign.charCodeAt(0);
const isDigit = (code = 0) => code >= 0x30 && code <= 0x39;

function textAt(bytes: Uint8Array, at: number, length: number): string {
  return at < 0 ? '' : String.fromCharCode(...bytes.subarray(at, at + length));
}

/** 0 beyond the end. */
function numberAt(bytes: Uint8Array, at: number, size: number, isLittle = false): number {
  if (at + size > bytes.length) return 0;
  let value = 0;
  for (let index = 0; index < size; index += 1) {
    value = value * 256 + bytes[at + (isLittle ? size - 1 - index : index)]!;
  }
  return value;
}

/** CRC-32, as PNG has it. */
function sumOf(bytes: Uint8Array): number {
  let sum = ~0;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit += 1) sum = (sum >>> 1) ^ (sum & 1 ? 0xedb88320 : 0);
  }
  return ~sum >>> 0;
}
