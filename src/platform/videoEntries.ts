/** Reads a stretch of a file; less than that at its end. */
export type ReadPart = (from: number, to: number) => Promise<DataView>;

/** Both kinds of video files are trees of parts: a name, a length, and what is in them. */
interface Part {
  name: string;
  from: number;
  to: number;
}
/** Reads the part that begins at `at`; throws when the view ends before. */
type PartAt = (view: DataView, at: number) => Part;

const HEAD_BYTES = 16;
/** The index of a long video is far shorter. */
const INDEX_MOST = 16_000_000;
const WEBM = 0x1a45dfa3;
/** A WebM says near its start where its parts are. */
const WEBM_START_BYTES = 4096;

/**
 * At which seconds a video can be entered without working through what comes before. Empty where its file doesn't
 * say, or can be entered everywhere.
 */
export async function videoEntries(read: ReadPart): Promise<number[]> {
  const start = await read(0, WEBM_START_BYTES);
  return start.getUint32(0) === WEBM ? ofWebm(start, read) : ofMp4(read);
}

async function ofMp4(read: ReadPart): Promise<number[]> {
  let at = 0;
  let box = mp4Part(await read(0, HEAD_BYTES), 0);
  while (box.name !== 'moov') {
    at += box.to;
    box = mp4Part(await read(at, at + HEAD_BYTES), 0);
  }
  if (box.to > INDEX_MOST) return [];
  const index = await read(at, at + box.to);
  const tracks = inside(index, box, mp4Part).filter(({ name }) => name === 'trak');
  return tracks.map((track) => ofTrack(index, track)).find((times) => times.length > 0) ?? [];
}

/** The entries of a video track; a sound track has none. */
function ofTrack(index: DataView, track: Part): number[] {
  const [clock] = descend(index, track, ['mdia', 'mdhd'], mp4Part);
  const [table] = descend(index, track, ['mdia', 'minf', 'stbl'], mp4Part);
  const [entries] = table ? descend(index, table, ['stss'], mp4Part) : [];
  const [lengths] = table ? descend(index, table, ['stts'], mp4Part) : [];
  if (!clock || !entries || !lengths) return [];
  const perSecond = index.getUint32(clock.from + (index.getUint8(clock.from) === 1 ? 20 : 12));
  const times: number[] = [];
  // Runs of pictures that are shown equally long.
  let run = lengths.from + 8;
  let [first, begins] = [1, 0];
  for (let at = entries.from + 8; at < entries.to; at += 4) {
    const picture = index.getUint32(at);
    while (picture >= first + index.getUint32(run)) {
      first += index.getUint32(run);
      begins += index.getUint32(run) * index.getUint32(run + 4);
      run += 8;
    }
    times.push((begins + (picture - first) * index.getUint32(run + 4)) / perSecond);
  }
  return times;
}

function mp4Part(view: DataView, at: number): Part {
  const name = String.fromCharCode(...[4, 5, 6, 7].map((i) => view.getUint8(at + i)));
  const short = view.getUint32(at);
  const [head, size] = short === 1 ? [16, Number(view.getBigUint64(at + 8))] : [8, short];
  // A part without a length would be read again and again, for ever.
  if (size < head) throw new RangeError('The part takes the rest of the file, or is damaged');
  return { name, from: at + head, to: at + size };
}

async function ofWebm(start: DataView, read: ReadPart): Promise<number[]> {
  const file = { name: '', from: 0, to: start.byteLength };
  const [segment] = descend(start, file, ['18538067'], webmPart);
  if (!segment) return [];
  const places = descend(start, segment, ['114d9b74', '4dbb'], webmPart);
  const place = places.find((each) => numberIn(start, each, '53ab') === 0x1c53bb6b);
  if (!place) return [];
  const at = segment.from + numberIn(start, place, '53ac');
  const cues = webmPart(await read(at, at + HEAD_BYTES), 0);
  if (cues.to > INDEX_MOST) return [];
  const index = await read(at, at + cues.to);
  const [info] = descend(start, segment, ['1549a966'], webmPart);
  const tickNs = (info && numberIn(start, info, '2ad7b1')) || 1e6;
  return descend(index, cues, ['bb'], webmPart).map((cue) => (numberIn(index, cue, 'b3') * tickNs) / 1e9);
}

function webmPart(view: DataView, at: number): Part {
  const nameBytes = Math.clz32(view.getUint8(at)) - 23;
  let name = '';
  for (let i = 0; i < nameBytes; i += 1)
    name += view
      .getUint8(at + i)
      .toString(16)
      .padStart(2, '0');
  const sizeAt = at + nameBytes;
  const sizeBytes = Math.clz32(view.getUint8(sizeAt)) - 23;
  // The first bit set says how many bytes there are.
  const highest = view.getUint8(sizeAt) & (0xff >> sizeBytes);
  const size = highest * 256 ** (sizeBytes - 1) + numberAt(view, sizeAt + 1, sizeBytes - 1);
  const from = sizeAt + sizeBytes;
  return { name, from, to: from + size };
}

function numberIn(view: DataView, parent: Part, name: string): number {
  const [found] = descend(view, parent, [name], webmPart);
  return found ? numberAt(view, found.from, found.to - found.from) : 0;
}

function numberAt(view: DataView, at: number, bytes: number): number {
  let value = 0;
  for (let i = 0; i < bytes; i += 1) value = value * 256 + view.getUint8(at + i);
  return value;
}

function descend(view: DataView, parent: Part, path: string[], partAt: PartAt): Part[] {
  return path.reduce(
    (found, step) => found.flatMap((part) => inside(view, part, partAt)).filter(({ name }) => name === step),
    [parent],
  );
}

/** The parts in `parent`, as far as the view goes. */
function inside(view: DataView, parent: Part, partAt: PartAt): Part[] {
  const parts: Part[] = [];
  for (let at = parent.from; at < Math.min(parent.to, view.byteLength);) {
    const part = partAt(view, at);
    parts.push(part);
    at = part.to;
  }
  return parts;
}
