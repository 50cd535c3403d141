import type { Core } from '../core';

/**
 * Keeps uploads while their holder stands: a story, a highlight or an item in one. Files of the owner's posts go with
 * those.
 */
export function holdMedia({ db }: Core, holder: string, ids: string[]): void {
  db.run(
    `INSERT OR IGNORE INTO story_media (holder_id, media_id)
     SELECT ?, id FROM media WHERE id IN (SELECT value FROM json_each(?))
       AND NOT EXISTS (SELECT 1 FROM voice_posts WHERE author_id = owner_id AND media_id = media.id)
       AND NOT EXISTS (SELECT 1 FROM moments
         WHERE author_id = owner_id AND media.id IN (source_id, moments.media_id, moments.poster_id))`,
    holder,
    JSON.stringify(ids),
  );
}

/** Lets a second holder keep the uploads of the first. */
export function shareMedia({ db }: Core, from: string, to: string): void {
  db.run(
    `INSERT OR IGNORE INTO story_media (holder_id, media_id)
     SELECT ?, media_id FROM story_media WHERE holder_id = ?`,
    to,
    from,
  );
}

/** Removes the holder's uploads that no other one holds. */
export function releaseMedia({ db, media }: Core, holder: string): void {
  const held = db.all<{ media_id: string }>('SELECT media_id FROM story_media WHERE holder_id = ?', holder);
  db.run('DELETE FROM story_media WHERE holder_id = ?', holder);
  const isHeld = (id: string) => db.get('SELECT 1 FROM story_media WHERE media_id = ?', id) !== undefined;
  media.remove(held.map((row) => row.media_id).filter((id) => !isHeld(id)));
}
