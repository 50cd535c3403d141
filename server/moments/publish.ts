import type { MomentPost } from '#/contract/moments';
import { mergeTags } from '#/shared/captionTags';
import * as check from '../check';
import type { Core } from '../core';
import { newId, now } from '../ids';
import { readEdit, withoutCards } from '../layers';
import { hasFfmpeg } from '../media/video';
import { genresOf } from '../posts/genres';
import { refuse } from '../refusal';
import { refuseTakenBack } from '../takenBack';
import { cutOf, LONGEST_CUT_SECONDS, type Cutting } from './cutting';
import { momentRecord, type MomentRow } from './view';

const CAPTION_MOST = 400;
const TAGS_MOST = 50;
/** Drawings take room, and each comes along with every list that the Moment is in. */
const EDIT_MOST = 400_000;
const LONGEST_SECONDS = 20 * 60 + 1;
/** The client gives up on a reply soon after this. */
const REPLY_MS = 18_000;

const UNCUT = "That video couldn't be cut. Try again, or share it whole.";

type NewMoment = MomentPost & { audience: 'everyone' | 'followers' };

/** Publishes an upload as a Moment. A cut video is shown to others once it is cut. */
export function serveCreate(core: Core, cutting: Cutting): void {
  core.slowRoute(
    '/visual/create',
    async ({ me, body }): Promise<NewMoment> => {
      const row = core.db.write(() => publish(core, me.id, body));
      if (row.ready_at === null) await cutting.wait(row, REPLY_MS);
      const record = momentRecord(core, me.id, row.id);
      if (!record) refuse(422, UNCUT);
      return { ...record, audience: me.is_private === 1 ? 'followers' : 'everyone' };
    },
    { stopsInTimeout: true },
  );
}

function publish(core: Core, me: string, body: Record<string, unknown>): MomentRow {
  const { db, media } = core;
  const kind = check.oneOf(body.media_kind, ['image', 'video'], 'The kind of media');
  const source = check.id(body.media_ref, 'The photo or video');
  const client_id = check.optionalId(body.client_id, 'The id of the Moment');
  refuseTakenBack(core, me, client_id);
  // The client lost the reply and tries again.
  const known = db.get<MomentRow>(
    'SELECT * FROM moments WHERE author_id = ? AND (source_id = ? OR client_id = ?)',
    me,
    source,
    client_id,
  );
  if (known) return known;

  const file = media.own(me, source, kind);
  const caption = check.paragraphs(body.caption, 'The caption', { most: CAPTION_MOST });
  const sent = check.list(body.tags, 'The tags', (tag) => check.text(tag, 'A tag', { most: 100 }), {
    most: TAGS_MOST,
  });
  const tags = mergeTags(caption, sent);
  const edit =
    body.edit === undefined || body.edit === null
      ? null
      : withoutCards(readEdit(body.edit, 'The edit', { most: EDIT_MOST }));
  const cut = edit && kind === 'video' ? cutOf(edit) : null;
  const most = cut ? LONGEST_CUT_SECONDS : LONGEST_SECONDS;
  const seconds = check.optionalNumber(body.duration_s, 'The length', { least: 0, most }) ?? 0;
  // Shown whole it would hold what its author took out.
  if (cut && !hasFfmpeg()) refuse(422, "This server can't cut videos. Share it whole.");
  const created_at = now();
  const row: MomentRow = {
    id: newId(),
    author_id: me,
    caption,
    created_at,
    views: 0,
    media_kind: kind,
    source_id: source,
    media_id: source,
    poster_id: file.poster_id,
    tags: JSON.stringify(tags),
    duration_s: kind === 'video' ? Math.max(1, Math.round(seconds || (file.duration_s ?? 0))) : 0,
    aspect: shapeOf(edit) ?? file.aspect,
    edit: edit && JSON.stringify(edit),
    ready_at: cut ? null : created_at,
    client_id,
  };
  db.insert('moments', { ...row });
  db.run('INSERT INTO moment_tags (tag, moment_id) SELECT value, ? FROM json_each(?)', row.id, row.tags);
  db.run(
    'INSERT INTO moment_genres (moment_id, genre) SELECT ?, value FROM json_each(?)',
    row.id,
    JSON.stringify(genresOf([caption, ...tags])),
  );
  return row;
}

/** Width by height of the frame that the author chose. */
function shapeOf(edit: Record<string, unknown> | null): number | null {
  const aspect = edit?.aspect;
  return typeof aspect === 'number' && aspect > 0 && Number.isFinite(aspect) ? aspect : null;
}
