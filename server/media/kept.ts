import { copyFileSync, linkSync, mkdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { Core } from '../core';
import type { Step } from '../db';
import { removeLater } from './gone';
import type { MediaFile } from './store';

export const KEPT_STEP: Step = {
  name: 'media: files that reports keep',
  sql: `
    -- A copy for each report: whatever happens to the file itself, this one stays until the report is closed.
    CREATE TABLE report_files (
      report_id TEXT NOT NULL,
      id TEXT NOT NULL,
      owner_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      type TEXT NOT NULL,
      PRIMARY KEY (report_id, id)
    ) WITHOUT ROWID;
    CREATE INDEX report_files_id ON report_files (id);
  `,
};

const FOLDER = 'reports';

export interface KeptFile extends Pick<MediaFile, 'id' | 'owner_id' | 'kind' | 'type'> {
  report_id: string;
}

type Tools = Pick<Core, 'db' | 'media' | 'settings'>;

/** Keeps those of the files that are there. */
export function keepFiles(core: Tools, report: string, ids: string[]): void {
  const { db, media } = core;
  // The folder may still be listed from when the report was closed before.
  db.run('DELETE FROM gone_files WHERE path = ?', join(FOLDER, report));
  const known = new Set(keptFor(core, report).map(({ id }) => id));
  for (const id of new Set(ids)) {
    const file = known.has(id) ? undefined : media.byId(id);
    if (!file || !isThere(media.path(file))) continue;
    const { owner_id, kind, type } = file;
    const kept = { report_id: report, id, owner_id, kind, type };
    mkdirSync(folderOf(core, report), { recursive: true });
    addName(media.path(file), keptPath(core, kept));
    db.insert('report_files', kept);
  }
}

export function keptFor({ db }: Tools, report: string): KeptFile[] {
  return db.all<KeptFile>('SELECT * FROM report_files WHERE report_id = ?', report);
}

/** A file that a report keeps, for administrators other than its owner. */
export function keptFile({ db }: Tools, id: string, viewer: string): KeptFile | undefined {
  return db.get<KeptFile>(
    `SELECT * FROM report_files WHERE id = ? AND owner_id <> ?
       AND EXISTS (SELECT 1 FROM accounts WHERE accounts.id = ? AND is_admin = 1) LIMIT 1`,
    id,
    viewer,
    viewer,
  );
}

export function keptPath(core: Tools, { report_id, id }: Pick<KeptFile, 'report_id' | 'id'>): string {
  return join(folderOf(core, report_id), id);
}

/** The report is closed. */
export function dropFiles(core: Tools, report: string): void {
  core.db.run('DELETE FROM report_files WHERE report_id = ?', report);
  removeLater(core, [join(FOLDER, report)]);
}

/** A file that can't be looked at is no missing one: that throws. */
export function isThere(path: string): boolean {
  return statSync(path, { throwIfNoEntry: false }) !== undefined;
}

/** One more name for the same bytes takes no room; a disk that can't do that gets a copy. */
export function addName(from: string, to: string): void {
  const beside = besideOf(to);
  try {
    try {
      linkSync(from, beside);
    } catch {
      copyFileSync(from, beside);
    }
    renameSync(beside, to);
  } finally {
    // Where both are names of the same file already, renaming leaves both.
    rmSync(beside, { force: true });
  }
}

/**
 * The path at which a file is written that takes the place of `path` once it is whole. What an earlier try left there
 * is removed: it may be another name of a file that must not change.
 */
export function besideOf(path: string): string {
  const beside = `${path}.new`;
  rmSync(beside, { force: true });
  return beside;
}

function folderOf({ settings }: Tools, report: string): string {
  return join(settings.data, FOLDER, report);
}
