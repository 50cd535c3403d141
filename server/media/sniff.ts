import { openSync, readSync, closeSync, fstatSync } from 'node:fs';
import type { MediaKind } from '#/contract/media';
import { noteParts } from '#/shared/forgetPlaces';

export interface FileType {
  kind: MediaKind;
  type: string;
}

/** What a file is, told by its own bytes; null for everything that this server doesn't take. */
export const sniff = (path: string): FileType | null => reading(path, typeOf);

/** Where an MP4 file describes itself. */
export const notesOfVideo = (path: string) => reading(path, (read, size) => noteParts(size, read));

interface Index {
  at: number;
  end: number;
}

type Read = (offset: number, length: number) => Buffer;

function reading<T>(path: string, look: (read: Read, size: number) => T): T {
  const file = openSync(path, 'r');
  try {
    const read = (offset: number, length: number) => {
      const bytes = Buffer.alloc(length);
      return bytes.subarray(0, readSync(file, bytes, 0, length, offset));
    };
    return look(read, fstatSync(file).size);
  } finally {
    closeSync(file);
  }
}

const BEGINNINGS: [string, FileType][] = [
  ['KIVOEM01', { kind: 'file', type: 'application/octet-stream' }],
  ['\xff\xd8\xff', { kind: 'image', type: 'image/jpeg' }],
  ['\x89PNG\r\n\x1a\n', { kind: 'image', type: 'image/png' }],
  ['GIF87a', { kind: 'image', type: 'image/gif' }],
  ['GIF89a', { kind: 'image', type: 'image/gif' }],
  ['OggS', { kind: 'audio', type: 'audio/ogg' }],
  ['ID3', { kind: 'audio', type: 'audio/mpeg' }],
];
const RIFF = new Map<string, FileType>([
  ['WEBP', { kind: 'image', type: 'image/webp' }],
  ['WAVE', { kind: 'audio', type: 'audio/wav' }],
]);
const PICTURE_BRANDS = new Map([
  ['avif', 'image/avif'],
  ['heic', 'image/heic'],
  ['heix', 'image/heic'],
  ['mif1', 'image/heic'],
]);
/** The codecs of a WebM file are named before the first piece of sound and pictures. */
const WEBM_HEAD = 256 * 1024;
const WEBM_CLUSTER = '\x1fC\xb6u';
/** Browsers number their tracks at random, so two letters alone turn up in a sound, too. */
const WEBM_PICTURES = /V_(VP|AV|MP)/;
const PIECE = 64 * 1024;
const LARGEST_INDEX = 32 * 1024 * 1024;
/** Every real file has a handful. One of nothing but headers would keep everybody waiting while it is read. */
const BOXES_MOST = 1000;
/** The bytes of a box's head in its longer form. A box that is shorter holds no list of tracks. */
const HEAD = 16;

function typeOf(read: Read, size: number): FileType | null {
  const head = read(0, 16);
  const text = head.toString('latin1');
  const known = BEGINNINGS.find(([beginning]) => text.startsWith(beginning));
  if (known) return known[1];
  if (text.startsWith('RIFF')) return RIFF.get(text.slice(8, 12)) ?? null;
  if (text.startsWith('\x1aE\xdf\xa3')) return webm(read(0, WEBM_HEAD).toString('latin1'));
  if (text.slice(4, 8) === 'ftyp') return mp4(text.slice(8, 12), read, size);
  return plainSound(head);
}

function webm(head: string): FileType | null {
  const [description = ''] = head.split(WEBM_CLUSTER, 1);
  if (!description.includes('webm')) return null;
  return WEBM_PICTURES.test(description)
    ? { kind: 'video', type: 'video/webm' }
    : { kind: 'audio', type: 'audio/webm' };
}

function mp4(brand: string, read: Read, size: number): FileType | null {
  const picture = PICTURE_BRANDS.get(brand);
  if (picture) return { kind: 'image', type: picture };
  const index = findIndex(read, size);
  if (!index) return null;
  if (!hasTrack(read, index, 'vide')) return { kind: 'audio', type: 'audio/mp4' };
  return { kind: 'video', type: brand === 'qt  ' ? 'video/quicktime' : 'video/mp4' };
}

/** The box with the list of tracks may stand before or after the sound and pictures themselves. */
function findIndex(read: Read, size: number): Index | null {
  let offset = 0;
  for (let boxes = 0; boxes < BOXES_MOST && offset + HEAD <= size; boxes += 1) {
    const header = read(offset, HEAD);
    const short = header.readUInt32BE(0);
    const length = short === 1 ? Number(header.readBigUInt64BE(8)) : short || size - offset;
    if (length < 8) return null;
    if (header.toString('latin1', 4, 8) === 'moov') {
      return { at: offset, end: Math.min(offset + Math.min(length, LARGEST_INDEX), size) };
    }
    offset += length;
  }
  return null;
}

/** Piece by piece: one as long as the whole index would keep everybody waiting. */
function hasTrack(read: Read, { at: start, end }: Index, kind: string): boolean {
  let boxes = 0;
  for (let offset = start; offset < end; offset += PIECE) {
    const piece = read(offset, Math.min(PIECE + HEAD, end - offset));
    for (let at = piece.indexOf('hdlr'); at >= 0 && boxes < BOXES_MOST; at = piece.indexOf('hdlr', at + 4)) {
      if (piece.toString('latin1', at + 12, at + 16) === kind) return true;
      boxes += 1;
    }
  }
  return false;
}

/** Frames of MP3 and AAC begin with the same 11 set bits and differ in the next ones. */
function plainSound(head: Buffer): FileType | null {
  const [first = 0, second = 0] = head;
  if (first !== 0xff || (second & 0xe0) !== 0xe0) return null;
  const layer = (second >> 1) & 3;
  if (layer === 0) return (second & 0xf0) === 0xf0 ? { kind: 'audio', type: 'audio/aac' } : null;
  return { kind: 'audio', type: 'audio/mpeg' };
}
