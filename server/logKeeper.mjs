// Brings what the database has logged into its file, on a thread of its own: that takes as long as the disk does.
import { parentPort, workerData } from 'node:worker_threads';
import { DatabaseSync } from '@photostructure/sqlite';

const PAUSE_MS = 250;
/**
 * In pages of 4 KB. A log begins anew by itself once all of it was moved. One this long does so while writers wait; its
 * file stays as long as it is, as cutting it off would take longer than the rest.
 */
const TOO_LONG = 25_000;

const database = new DatabaseSync(workerData, { timeout: 50 });
const [bring, beginAnew] = ['PASSIVE', 'RESTART'].map((how) =>
  database.prepare(`PRAGMA wal_checkpoint(${how})`),
);
let failed = false;
const keeping = setInterval(() => {
  try {
    keep();
    failed = false;
  } catch (error) {
    // The disk may be full for a while: the next turn tries again, and the server hears of it once.
    if (!failed) parentPort.postMessage(error);
    failed = true;
  }
}, PAUSE_MS);

function keep() {
  let found = bring.get();
  // More was written meanwhile, each time less.
  for (let again = 0; again < 5 && found.log > found.checkpointed; again += 1) found = bring.get();
  if (found.log > TOO_LONG) beginAnew.get();
}

// The thread ends itself: ended from outside in the middle of a statement, it would crash the whole server.
parentPort.once('message', () => {
  clearInterval(keeping);
  database.close();
});
