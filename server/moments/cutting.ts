import { rm } from 'node:fs/promises';
import { setTimeout as delay } from 'node:timers/promises';
import type { StoredPiece } from '#/contract/overlays';
import * as check from '../check';
import type { Core } from '../core';
import { now } from '../ids';
import { renderCut, type Cut } from '../media/render';
import { refuse } from '../refusal';
import { guarded, repeat } from '../timers';
import { createTurns } from '../turns';
import { removeMoment } from './content';
import { momentRow, type MomentRow } from './view';

export type Cutting = ReturnType<typeof createCutting>;
type Uncut = Pick<MomentRow, 'id' | 'author_id'>;

const PIECES_MOST = 500;
/** Pieces from before the last one: for each the video is opened once more, which takes a hundred megabytes. */
const STEPS_BACK_MOST = 10;
/** Twenty minutes at the slowest speed. */
export const LONGEST_CUT_SECONDS = 80 * 60 + 10;
/** Stands for the end of a video whose length nobody knows. */
const TO_THE_END = 3600;
const SWEEP_MS = 3_600_000;
/** Each cut keeps several cores busy, for minutes. One is kept for others than who has sent many. */
const AT_ONCE = { most: 3, mostOfOne: 2 };

/** Cuts videos as their authors chose; one that the server was stopped in is begun anew. */
export function createCutting(core: Core) {
  const { db, media, people, onStop } = core;
  const running = new Map<string, Promise<void>>();
  /** Their authors were told already that they are posted. */
  const answered = new Set<string>();
  const inTurn = createTurns(AT_ONCE.most, AT_ONCE.mostOfOne);
  const stop = new AbortController();
  onStop(() => stop.abort());
  onStop(repeat(removeSources, SWEEP_MS));

  for (const row of db.all<Uncut>('SELECT id, author_id FROM moments WHERE ready_at IS NULL')) {
    answered.add(row.id);
    guarded(() => start(row));
  }

  return {
    /** Ends when the video is cut, or sooner when that takes too long; the work then goes on. */
    async wait(moment: Uncut, ms: number): Promise<void> {
      const patience = new AbortController();
      const isDone = await Promise.race([
        start(moment).then(() => true),
        delay(ms, false, { signal: patience.signal, ref: false }).catch(() => false),
      ]);
      patience.abort();
      if (!isDone) answered.add(moment.id);
    },
  };

  function start({ id, author_id }: Uncut): Promise<void> {
    const known = running.get(id);
    if (known) return known;
    const begin = () => (stop.signal.aborted ? Promise.resolve() : cut(id));
    const work = inTurn(begin, author_id).finally(() => {
      running.delete(id);
      answered.delete(id);
    });
    running.set(id, work);
    return work;
  }

  async function cut(id: string): Promise<void> {
    const row = momentRow(core, id);
    if (!row || row.ready_at !== null) return;
    const path = media.newPath();
    try {
      const chosen = cutOf(JSON.parse(row.edit ?? '{}') as Record<string, unknown>);
      if (chosen) await renderCut(media.path({ id: row.source_id }), chosen, path, stop.signal);
      const file = await media.add(row.author_id, path);
      const changed = db.run(
        `UPDATE moments SET media_id = ?, poster_id = ?, duration_s = ?, ready_at = ? WHERE id = ?`,
        file.id,
        file.poster_id,
        Math.max(1, Math.round(file.duration_s ?? row.duration_s)),
        now(),
        id,
      );
      // Its author deleted it meanwhile.
      if (changed === 0) media.remove([file.id, file.poster_id ?? '']);
    } catch (error) {
      // The server ends, or its author deleted it.
      if (stop.signal.aborted || !momentRow(core, id)) return;
      console.error(`The video of Moment ${id} can't be cut:`, (error as Error).message);
      // Half a video may have filled the disk: then nothing could be written.
      await rm(path, { force: true });
      db.write(() => giveUp(id));
    } finally {
      await rm(path, { force: true });
    }
  }

  /** What the author cut away must not be seen, so the video isn't shown whole instead. */
  function giveUp(id: string): void {
    const row = momentRow(core, id);
    if (!row) return;
    // The upload stays for another try while the author still waits.
    if (!answered.has(id)) return void db.run('DELETE FROM moments WHERE id = ?', id);
    removeMoment(core, row);
    const text = "Your Moment wasn't posted: its video couldn't be cut. Try again, or share it whole.";
    people.notify({ to: row.author_id, actor: null, kind: 'removed', text });
  }

  /** The whole video goes once no phone shows it to its author any more. */
  function removeSources(): void {
    const rows = db.all<{ id: string; poster_id: string | null }>(
      `SELECT media.id, media.poster_id FROM moments JOIN media ON media.id = source_id
       WHERE source_id <> moments.media_id AND ready_at < unixepoch() - 86400`,
    );
    db.write(() => media.remove(rows.flatMap(({ id, poster_id }) => [id, poster_id ?? ''])));
  }
}

/** The cut that an edit asks for; null leaves the video as it is. */
export function cutOf(edit: Record<string, unknown>): Cut | null {
  if (edit.video === undefined || edit.video === null) return null;
  const video = check.record(edit.video, 'The cut');
  const mute = video.mute === true;
  const segments = check.list(video.segments, 'The cut', readPiece, { most: PIECES_MOST });
  if (segments.length === 0) return mute ? { segments: [[0, TO_THE_END]], mute } : null;
  const seconds = segments.reduce((sum, [start, end, , speed = 1]) => sum + (end - start) / speed, 0);
  if (seconds > LONGEST_CUT_SECONDS) refuse(400, 'That video is too long');
  const isBack = ([start]: StoredPiece, index: number) => start < (segments[index - 1]?.[1] ?? 0);
  if (segments.filter(isBack).length > STEPS_BACK_MOST) refuse(400, "That cut can't be read");
  return { segments, mute };
}

function readPiece(value: unknown, what: string): StoredPiece {
  const [start, end, volume, speed] = check.list(value, what, (each) => check.number(each, what), {
    most: 4,
  });
  if (start === undefined || end === undefined || start < 0 || end <= start) {
    return refuse(400, "That cut can't be read");
  }
  const clamped = (number: number, least: number, most: number) => Math.min(most, Math.max(least, number));
  return [start, end, clamped(volume ?? 1, 0, 2), speed && speed > 0 ? clamped(speed, 0.25, 4) : 1];
}
