import type { Cursor } from '#/contract';
import * as check from './check';
import { refuse } from './refusal';

/** Later than anything in a list. */
const LATEST = 1e12;
/** Whoever asks for no size gets as many. */
const MOST = 200;
/** What came at the same moment as the last one of a page belongs to it: the next page begins before that. */
const SAME_TIME_MOST = 50;

export interface PageRow {
  id: string;
  /** Its place in the list, the newest first. */
  time: number;
}

/** Rows to read for a page of this size. */
export const rowsFor = (size: number) => size + SAME_TIME_MOST;

export function pageSize(value: unknown): number {
  return check.optionalNumber(value, 'The limit', { least: 1, most: MOST, whole: true }) ?? MOST;
}

/** A place is a time, as whatever stood there may be gone. */
export function readPlace(value: unknown): number {
  const place = check.optionalText(value, 'The place in the list', { most: 30 });
  const time = place === null ? LATEST : Number(place);
  return Number.isFinite(time) ? time : refuse(400, "That place in the list isn't known");
}

export function pageOf<Row extends Pick<PageRow, 'time'>>(rows: Row[], size: number) {
  const last = rows[size - 1]?.time ?? -Infinity;
  const page = rows.filter(({ time }) => time >= last);
  const next: Cursor | null = rows.length > page.length ? String(last) : null;
  return { page, next };
}

/** How many of the first ones are no longer than `most` together; at least one. */
export function fitting(lengths: number[], most: number): number {
  let length = 0;
  const end = lengths.findIndex((each, index) => (length += each) > most && index > 0);
  return end < 0 ? lengths.length : end;
}
