import { rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Core } from '../core';

type Tools = Pick<Core, 'db'> & { settings: Pick<Core['settings'], 'data'> };

/**
 * Removes files and folders once the call has done its work. They are listed along with what it writes: whatever ends the
 * server before they are gone, its next start goes on. Paths begin at the data folder.
 */
export function removeLater(core: Tools, paths: string[]): void {
  core.db.run('INSERT OR IGNORE INTO gone_files SELECT value FROM json_each(?)', JSON.stringify(paths));
  core.db.afterCommit(() => removeGone(core));
}

export function removeGone({ db, settings }: Tools): void {
  const paths = db.all<{ path: string }>('SELECT path FROM gone_files').map(({ path }) => path);
  if (paths.length === 0) return;
  const removed = paths.filter((path) => {
    try {
      rmSync(join(settings.data, path), { recursive: true, force: true });
      return true;
    } catch (error) {
      // It stays listed, and is tried again with the next ones.
      console.error(error);
      return false;
    }
  });
  db.run('DELETE FROM gone_files WHERE path IN (SELECT value FROM json_each(?))', JSON.stringify(removed));
}
