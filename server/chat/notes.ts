import type { UserNote } from '#/contract/notes';
import * as check from '../check';
import { contentItem, type ContentItem } from '../content';
import type { Core, Family } from '../core';
import { newId, now } from '../ids';
import { OPEN_AUTHOR } from '../people/rights';
import { refuse } from '../refusal';
import { refuseLate, refuseTakenBack } from '../takenBack';

interface NoteRow extends Omit<UserNote, 'author' | 'liked'> {
  author_id: string;
  created_at: number;
  client_id: string | null;
}

const TEXT_UNITS = 80;
const LONGEST_S = 60;
const IN_TIMEOUT = { stopsInTimeout: true };

/** The short texts and clips above the chat list, one a person. */
export const notes: Family = {
  steps: [
    {
      name: 'notes: notes',
      sql: `
        CREATE TABLE notes (
          id TEXT PRIMARY KEY,
          author_id TEXT NOT NULL UNIQUE REFERENCES accounts ON DELETE CASCADE,
          kind TEXT NOT NULL,
          text TEXT NOT NULL,
          media_id TEXT,
          duration_s REAL NOT NULL,
          bg TEXT,
          font TEXT,
          created_at REAL NOT NULL
        );
      `,
    },
    {
      name: 'notes: likes',
      sql: `
        CREATE TABLE note_likes (
          note_id TEXT NOT NULL REFERENCES notes ON DELETE CASCADE,
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          PRIMARY KEY (note_id, account_id)
        ) WITHOUT ROWID;
        CREATE INDEX note_likes_account ON note_likes (account_id);
      `,
    },
    { name: 'notes: their client ids', sql: 'ALTER TABLE notes ADD COLUMN client_id TEXT' },
  ],
  routes(core) {
    const { route, db, people, media } = core;
    addContent(core);

    route('/notes/feed', ({ me }) => {
      const mine = noteOf(core, me.id);
      const friends = db.all<NoteRow>(
        `SELECT notes.* FROM follows JOIN notes ON author_id = followed_id
           JOIN accounts AS authors ON authors.id = author_id
         WHERE follower_id = :me AND ${OPEN_AUTHOR} ORDER BY notes.created_at DESC`,
        { me: me.id },
      );
      return {
        mine: mine ? toNote(mine, me.id) : null,
        friends: friends.map((note) => toNote(note, me.id)),
      };
    });

    route(
      '/notes/set',
      ({ me, body }) => {
        const clientId = check.optionalId(body.client_id, 'The id of the note');
        refuseTakenBack(core, me.id, clientId);
        // A phone that missed the answer asks again: the note is there.
        if (clientId && noteOf(core, me.id)?.client_id === clientId) return;
        const kind = check.oneOf(body.kind, ['text', 'voice'], 'The note');
        const isText = kind === 'text';
        const row = {
          id: newId(),
          author: me.id,
          kind,
          time: now(),
          text: isText ? check.text(body.text, 'The note', { most: TEXT_UNITS }).trim() : '',
          recording: isText ? null : media.own(me.id, check.id(body.media_id, 'The recording'), 'audio').id,
          length: isText ? 0 : check.number(body.duration_s, 'The length', { least: 1, most: LONGEST_S }),
          bg: check.optionalId(body.bg, 'The background'),
          font: check.optionalId(body.font, 'The font'),
          clientId,
        };
        const earlier = check.list(body.earlier, 'The earlier notes', check.id);
        for (const each of earlier) refuseLate(core, me.id, each);
        removeNote(core, me.id, row.recording);
        db.run(
          `INSERT INTO notes (id, author_id, kind, text, media_id, duration_s, bg, font, created_at, client_id)
           VALUES (:id, :author, :kind, :text, :recording, :length, :bg, :font, :time, :clientId)`,
          row,
        );
      },
      IN_TIMEOUT,
    );

    route('/notes/clear', ({ me, body }) => {
      const id = check.optionalId(body.note_id, 'The note');
      const clientId = check.optionalId(body.client_id, 'The id of the note');
      const note = noteOf(core, me.id);
      const isMeant = (!id && !clientId) || note?.id === id || (clientId && note?.client_id === clientId);
      if (isMeant) removeNote(core, me.id);
    });

    route(
      '/notes/like',
      ({ me, body }) => {
        const author = people.reach(me.id, body);
        const on = check.flag(body.on, 'The like');
        const id = check.optionalId(body.note_id, 'The note');
        const note = people.canSee(me.id, author.id) ? noteOf(core, author.id) : undefined;
        if (!note || (id && note.id !== id)) refuse(404, "That note isn't there any more");
        const notice = { to: author.id, actor: me.id, kind: 'note_like' } as const;
        if (on) {
          const added = db.run(
            'INSERT OR IGNORE INTO note_likes (note_id, account_id) VALUES (?, ?)',
            note.id,
            me.id,
          );
          if (added > 0) people.notify(notice);
        } else if (
          db.run('DELETE FROM note_likes WHERE note_id = ? AND account_id = ?', note.id, me.id) > 0
        ) {
          people.unnotify(notice);
        }
      },
      IN_TIMEOUT,
    );

    function toNote({ author_id, created_at: _, client_id: __, ...note }: NoteRow, viewer: string): UserNote {
      const liked = db.get('SELECT 1 FROM note_likes WHERE note_id = ? AND account_id = ?', note.id, viewer);
      return { ...note, author: people.summary(author_id), liked: liked !== undefined };
    }
  },
};

/** A note is known by its own id and, as each person has one, by its author's. */
function addContent(core: Core): void {
  const { content, db, people } = core;
  const find = (id: string) => db.get<NoteRow>('SELECT * FROM notes WHERE id = ?', id) ?? noteOf(core, id);
  content.add({
    kind: 'note',
    find(id) {
      const note = find(id);
      return note ? toItem(note) : null;
    },
    canSee(viewer, id) {
      const note = find(id);
      return note !== undefined && people.canSee(viewer, note.author_id);
    },
    remove(id) {
      const note = find(id);
      if (note) removeNote(core, note.author_id);
    },
    ofAuthor: (author) => [noteOf(core, author)].flatMap((note) => (note ? [toItem(note)] : [])),
    countOf: (author) => (noteOf(core, author) ? 1 : 0),
    removeAllOf: (author) => removeNote(core, author),
  });
}

function noteOf({ db }: Core, author: string): NoteRow | undefined {
  return db.get<NoteRow>('SELECT * FROM notes WHERE author_id = ?', author);
}

/** Removes a note with its likes, and its recording unless the next note has the same one. */
function removeNote(core: Core, author: string, kept: string | null = null): void {
  const note = noteOf(core, author);
  if (!note) return;
  core.db.run('DELETE FROM notes WHERE id = ?', note.id);
  // Another copy of its request may still be on the way: it mustn't take the place of what comes next.
  refuseLate(core, author, note.client_id);
  if (note.media_id !== null && note.media_id !== kept) core.media.remove([note.media_id]);
}

function toItem(note: NoteRow): ContentItem {
  const { text, kind, media_id, duration_s } = note;
  const media = { media_id, duration_s, ...(kind === 'voice' && { media_kind: 'audio' as const }) };
  return contentItem('note', note, { text, ...media });
}
