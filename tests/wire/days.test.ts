import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { spendDay } from '../days/day';
import { loadPrograms } from '../days/parts';
import { spendYesterday } from '../days/yesterday';

const DAYS = 24;
/** All of them take some 20 s, and much longer where everything else runs at the same time. */
const LONGEST_MS = 600_000;

// To see what happened on a day: KIVO_DAY=17 npm run bench -- days
test(
  'on days with bad lines and restarts every word reaches whom it was meant for, once',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'kivo-days-'));
    try {
      const programs = await loadPrograms();
      const evening = await spendYesterday(programs, folder);
      const faults: Record<string, string[]> = {};
      for (let seed = 1; seed <= DAYS; seed += 1) {
        const day = await spendDay(programs, evening, seed);
        if (day.faults.length > 0) faults[`day ${seed}`] = day.faults;
      }
      expect(faults).toEqual({});
      // A day that can't be lived again explains nothing.
      const [one, again] = [await spendDay(programs, evening, 5), await spendDay(programs, evening, 5)];
      expect(again.log).toEqual(one.log);
    } finally {
      rmSync(folder, { recursive: true });
    }
  },
  LONGEST_MS,
);
