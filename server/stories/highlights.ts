import * as check from '../check';
import type { Family } from '../core';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import { refuseTakenBack } from '../takenBack';
import { COVERS_MOST, coverFor } from './highlightCovers';
import {
  firstPicture,
  highlightItems,
  highlightRow,
  putInto,
  removeHighlight,
  setCover,
  takeOut,
  tellHighlights,
  type HighlightRow,
} from './highlightItems';
import { storyRow, type StoryRow } from './view';

const NAME_MOST = 16;
const GONE = "That highlight isn't there any more";

/** Stories that somebody keeps on their profile. The tables stand with those of stories. */
export const highlights: Family = {
  steps: [{ name: 'highlights: their client ids', sql: 'ALTER TABLE highlights ADD COLUMN client_id TEXT' }],
  routes(core) {
    const { route, db, people, media } = core;

    route('/highlights', ({ me, body }) => {
      const owner = people.reachOr(me, body).id;
      if (!isShown(me.id, owner)) return { highlights: [] };
      const rows = db.all<HighlightRow & { count: number }>(
        `SELECT *, (SELECT count(*) FROM highlight_items WHERE highlight_id = highlights.id) AS count
         FROM highlights WHERE owner_id = ? ORDER BY created_at DESC`,
        owner,
      );
      let room = COVERS_MOST;
      return {
        highlights: rows.map((row) => {
          const cover = coverFor(core, me.id, row, room);
          if (cover.cover) room -= JSON.stringify(cover.cover).length;
          return { id: row.id, name: row.name, count: row.count, ...cover };
        }),
      };
    });

    route('/highlights/get', ({ me, body }) => {
      const row = highlightRow(core, check.id(body.highlight_id, 'The highlight'));
      if (!row || !isShown(me.id, row.owner_id)) refuse(404, GONE);
      return {
        name: row.name,
        ...coverFor(core, me.id, row),
        owner: people.summary(row.owner_id),
        items: highlightItems(core, me.id, row.id),
        is_mine: row.owner_id === me.id,
      };
    });

    route('/highlights/create', ({ me, body }) => {
      const client_id = check.optionalId(body.client_id, 'The id of the highlight');
      refuseTakenBack(core, me.id, client_id);
      const story = ownStory(me.id, body.story_id);
      const name = readName(body.name);
      // A phone that missed the answer asks again: the highlight is there. Older ones send no id of theirs.
      const isSame = client_id ? 'client_id = :client_id' : 'name = :name AND items.story_id = :story';
      const there = db.get<{ id: string }>(
        `SELECT highlights.id FROM highlights JOIN highlight_items AS items ON highlight_id = highlights.id
         WHERE owner_id = :me AND ${isSame}`,
        { me: me.id, ...(client_id ? { client_id } : { name, story: story.id }) },
      );
      if (there) return { highlight_id: there.id };
      const id = newId();
      db.insert('highlights', { id, owner_id: me.id, name, created_at: now(), client_id });
      putInto(core, id, story);
      setCover(core, id, firstPicture(core, [story]));
      tellHighlights(core, me.id);
      return { highlight_id: id };
    });

    route('/highlights/add', ({ me, body }) => {
      const row = own(me.id, body.highlight_id);
      const story = ownStory(me.id, body.story_id);
      if (!putInto(core, row.id, story)) return;
      // So far it only held voices.
      if (row.cover_media_id === null) setCover(core, row.id, firstPicture(core, [story]));
      tellHighlights(core, me.id);
    });

    route('/highlights/remove-item', ({ me, body }) => {
      const row = own(me.id, body.highlight_id);
      takeOut(core, row, check.id(body.item_id, 'The story'));
      const left = highlightRow(core, row.id);
      if (!left) return { deleted: true };
      return { deleted: false, items: highlightItems(core, me.id, row.id), ...coverFor(core, me.id, left) };
    });

    route('/highlights/edit', ({ me, body }) => {
      const row = own(me.id, body.highlight_id);
      const name = body.name === undefined ? row.name : readName(body.name);
      const cover = check.optionalId(body.cover_media_id, 'The cover') ?? row.cover_media_id;
      if (name === row.name && cover === row.cover_media_id) return;
      if (cover !== null && cover !== row.cover_media_id)
        setCover(core, row.id, media.own(me.id, cover, 'image').id);
      db.run('UPDATE highlights SET name = ? WHERE id = ?', name, row.id);
      tellHighlights(core, me.id);
    });

    route('/highlights/delete', ({ me, body }) => {
      const row = highlightRow(core, check.id(body.highlight_id, 'The highlight'));
      // A second try of the same call finds the work done.
      if (!row) return;
      if (row.owner_id !== me.id) refuse(404, GONE);
      removeHighlight(core, row);
      tellHighlights(core, me.id);
    });

    /** Kept stories are stories: whoever they are hidden from doesn't see them here either. */
    function isShown(viewer: string, owner: string): boolean {
      const isHidden = 'SELECT 1 FROM story_hides WHERE owner_id = ? AND hidden_id = ?';
      return people.canSee(viewer, owner) && !db.get(isHidden, owner, viewer);
    }

    function own(me: string, value: unknown): HighlightRow {
      const row = highlightRow(core, check.id(value, 'The highlight'));
      return row?.owner_id === me ? row : refuse(404, GONE);
    }

    function ownStory(me: string, value: unknown): StoryRow {
      const story = storyRow(core, check.id(value, 'The story'));
      return story?.author_id === me ? story : refuse(404, "That story isn't there any more");
    }
  },
};

/** Cut as the client counts, but never through the middle of a character. */
function readName(value: unknown): string {
  const name = check.text(value, 'The name', { most: 200 }).trim().slice(0, NAME_MOST);
  return name.replace(/[\uD800-\uDBFF]$/, '').trim();
}
