import type { Core } from '../core';

/** Keeps uploads for as long as the holder stands. */
export function holdMedia({ db }: Core, holder: string, ids: string[]): void {
  db.run(
    'INSERT OR IGNORE INTO story_media (holder_id, media_id) SELECT ?, value FROM json_each(?)',
    holder,
    JSON.stringify(ids),
  );
}

/** What one holder needs, another needs as well. */
export function shareMedia({ db }: Core, from: string, to: string): void {
  db.run(
    `INSERT OR IGNORE INTO story_media (holder_id, media_id)
     SELECT ?, media_id FROM story_media WHERE holder_id = ?`,
    to,
    from,
  );
}

/** Removes the uploads that nobody holds any more. */
export function releaseMedia({ db, media }: Core, holder: string): void {
  const held = db.all<{ media_id: string }>('SELECT media_id FROM story_media WHERE holder_id = ?', holder);
  db.run('DELETE FROM story_media WHERE holder_id = ?', holder);
  const isHeld = (id: string) => db.get('SELECT 1 FROM story_media WHERE media_id = ?', id) !== undefined;
  media.remove(held.map((row) => row.media_id).filter((id) => !isHeld(id)));
}
