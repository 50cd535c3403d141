import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync, type DatabaseSyncInstance } from '@photostructure/sqlite';
import { StartError } from './settings';

/** What this process holds, so that it isn't let go before its end. */
const held: DatabaseSyncInstance[] = [];

export function makeFolder(folder: string): void {
  try {
    mkdirSync(folder, { recursive: true });
  } catch (error) {
    throw new StartError(`The data folder ${folder} can't be made: ${(error as Error).message}.`);
  }
}

/**
 * Two servers wouldn't tell each other what is new, so only one runs with a folder. It holds a lock of the system's,
 * which goes with its process however that ends: the file alone means nothing.
 */
export function claimFolder(folder: string): void {
  makeFolder(folder);
  try {
    const lock = new DatabaseSync(join(folder, 'server.lock'), { timeout: 0 });
    held.push(lock);
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
  } catch (error) {
    const isHeld = /locked/.test((error as Error).message);
    throw new StartError(
      isHeld
        ? `A server runs with the data folder ${folder} already. End it, or choose another folder with KIVO_DATA.`
        : `The data folder ${folder} can't be used: ${(error as Error).message}.`,
    );
  }
}
