import type { Core } from '../core';
import { fitting } from '../paging';

/** In bytes: what the edits of one page may take together. Three of the longest fill a row of a profile. */
const PAGE_MOST = 1_250_000;

/** How many of the first Moments one page has room for, as drawings may be long. The rest comes with the next. */
export function fittingMoments({ db }: Core, ids: string[]): number {
  const rows = db.all<{ length: number }>(
    `SELECT coalesce(octet_length(edit), 0) AS length
     FROM json_each(?) AS wanted CROSS JOIN moments ON moments.id = wanted.value ORDER BY wanted.key`,
    JSON.stringify(ids),
  );
  return fitting(
    rows.map(({ length }) => length),
    PAGE_MOST,
  );
}
