import type { Playlist } from '#/contract/playlists';
import * as check from '../check';
import type { Family } from '../core';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import { refuseLate, refuseTakenBack } from '../takenBack';
import { VISIBLE_POSTS, voicePostRecord, voicePostRecords } from './view';

/** The app cuts names itself; some room is left for characters that count double. */
const NAME_MOST = 60;
const PLAYLISTS_MOST = 500;

type Made = Pick<Playlist, 'id' | 'name' | 'cover_media_id'>;

interface Row extends Omit<Playlist, 'pinned'> {
  pinned: number;
}

/** Voice posts that people collect for themselves; nobody else sees a playlist. */
export const playlists: Family = {
  steps: [
    {
      name: 'playlists',
      sql: `
        CREATE TABLE playlists (
          id TEXT PRIMARY KEY,
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          name TEXT NOT NULL,
          cover_media_id TEXT,
          pinned INTEGER NOT NULL DEFAULT 0,
          created_at REAL NOT NULL
        );
        CREATE INDEX playlists_account ON playlists (account_id);

        CREATE TABLE playlist_posts (
          playlist_id TEXT NOT NULL REFERENCES playlists ON DELETE CASCADE,
          post_id TEXT NOT NULL REFERENCES voice_posts ON DELETE CASCADE,
          pinned INTEGER NOT NULL DEFAULT 0,
          added_at REAL NOT NULL,
          PRIMARY KEY (playlist_id, post_id)
        ) WITHOUT ROWID;
        CREATE INDEX playlist_posts_post ON playlist_posts (post_id);
      `,
    },
    { name: 'playlists: their client ids', sql: 'ALTER TABLE playlists ADD COLUMN client_id TEXT' },
  ],
  routes(core) {
    const { route, db, media } = core;

    route('/playlists/list', ({ me }) => ({
      playlists: db
        .all<Row>(
          `SELECT id, name, cover_media_id, pinned, created_at,
             (SELECT count(*) FROM playlist_posts CROSS JOIN ${VISIBLE_POSTS}
              WHERE playlist_id = playlists.id AND posts.id = post_id) AS count
           FROM playlists WHERE account_id = :me ORDER BY pinned DESC, created_at DESC`,
          { me: me.id, now: now() },
        )
        .map((row) => ({ ...row, pinned: row.pinned === 1 })),
    }));

    route('/playlists/posts', ({ me, body }) => {
      const rows = db.all<{ id: string; pinned: number }>(
        `SELECT post_id AS id, pinned FROM playlist_posts WHERE playlist_id = ?
         ORDER BY pinned DESC, added_at DESC`,
        own(me.id, body.playlist_id),
      );
      const pinned = new Set(rows.filter((row) => row.pinned === 1).map(({ id }) => id));
      const posts = voicePostRecords(
        core,
        me.id,
        rows.map(({ id }) => id),
      );
      return { posts: posts.map((post) => ({ ...post, pinned_in_playlist: pinned.has(post.id) })) };
    });

    route('/playlists/containing', ({ me, body }) => {
      const rows = db.all<{ id: string }>(
        `SELECT id FROM playlists JOIN playlist_posts ON playlist_id = id WHERE account_id = ? AND post_id = ?`,
        me.id,
        check.id(body.post_id, 'The post'),
      );
      return { ids: rows.map(({ id }) => id) };
    });

    route('/playlists/create', ({ me, body }) => {
      const playlist = { id: newId(), name: readName(body.name), cover_media_id: null };
      const post = check.optionalId(body.post_id, 'The post');
      const clientId = check.optionalId(body.client_id, 'The id of the playlist');
      refuseTakenBack(core, me.id, clientId);
      const again = clientId ? madeAs(me.id, clientId) : justMade(me.id, playlist.name, post);
      if (again) return again;
      const count = db.get<{ n: number }>('SELECT count(*) AS n FROM playlists WHERE account_id = ?', me.id);
      if ((count?.n ?? 0) >= PLAYLISTS_MOST) refuse(409, `You can have up to ${PLAYLISTS_MOST} playlists`);
      db.insert('playlists', {
        id: playlist.id,
        account_id: me.id,
        name: playlist.name,
        created_at: now(),
        client_id: clientId,
      });
      if (post) add(me.id, playlist.id, post);
      return playlist;
    });

    route('/playlists/add', ({ me, body }) => add(me.id, own(me.id, body.playlist_id), body.post_id));

    route('/playlists/remove', ({ me, body }) => {
      db.run(
        'DELETE FROM playlist_posts WHERE playlist_id = ? AND post_id = ?',
        own(me.id, body.playlist_id),
        check.id(body.post_id, 'The post'),
      );
    });

    route('/playlists/rename', ({ me, body }) => {
      const id = own(me.id, body.playlist_id);
      db.run('UPDATE playlists SET name = ? WHERE id = ?', readName(body.name), id);
    });

    route('/playlists/cover', ({ me, body }) => {
      const id = own(me.id, body.playlist_id);
      const picture = check.optionalId(body.cover_media_id, 'The picture');
      const cover = picture === null ? null : media.own(me.id, picture, 'image').id;
      db.run('UPDATE playlists SET cover_media_id = ? WHERE id = ?', cover, id);
    });

    route('/playlists/delete', ({ me, body }) => {
      const gone = db.all<{ client_id: string | null }>(
        'DELETE FROM playlists WHERE id = ? AND account_id = ? RETURNING client_id',
        check.id(body.playlist_id, 'The playlist'),
        me.id,
      );
      // Another copy of the request that made it may still be on the way.
      for (const { client_id } of gone) refuseLate(core, me.id, client_id);
    });

    route('/playlists/pin', ({ me, body }) => {
      const id = own(me.id, body.playlist_id);
      db.run('UPDATE playlists SET pinned = ? WHERE id = ?', check.flag(body.on, 'The pin'), id);
    });

    route('/playlists/pin-item', ({ me, body }) => {
      db.run(
        'UPDATE playlist_posts SET pinned = ? WHERE playlist_id = ? AND post_id = ?',
        check.flag(body.on, 'The pin'),
        own(me.id, body.playlist_id),
        check.id(body.post_id, 'The post'),
      );
    });

    function own(me: string, value: unknown): string {
      const id = check.id(value, 'The playlist');
      const isMine = db.get('SELECT 1 FROM playlists WHERE id = ? AND account_id = ?', id, me) !== undefined;
      return isMine ? id : refuse(404, "That playlist isn't there any more");
    }

    const madeAs = (me: string, clientId: string) =>
      db.get<Made>(
        'SELECT id, name, cover_media_id FROM playlists WHERE account_id = ? AND client_id = ?',
        me,
        clientId,
      );

    /**
     * The playlist that an older app which missed the answer has made: it has that name, and only the post it was made
     * for.
     */
    function justMade(me: string, name: string, post: string | null) {
      return db.get<Made>(
        `SELECT id, name, cover_media_id FROM playlists WHERE account_id = ? AND name = ?
         AND (SELECT group_concat(post_id) FROM playlist_posts WHERE playlist_id = playlists.id) IS ?`,
        me,
        name,
        post,
      );
    }

    function add(me: string, playlist: string, value: unknown): void {
      const post = check.id(value, 'The post');
      if (!voicePostRecord(core, me, post)) refuse(404, "That post isn't there any more");
      db.run(
        'INSERT OR IGNORE INTO playlist_posts (playlist_id, post_id, added_at) VALUES (?, ?, ?)',
        playlist,
        post,
        now(),
      );
    }
  },
};

function readName(value: unknown): string {
  return check.text(value, 'The name', { most: NAME_MOST }).trim();
}
