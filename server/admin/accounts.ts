import type { AdminMediaItem, AdminPost, AdminUserRow, TakedownKind } from '#/contract/admin';
import * as check from '../check';
import type { ContentItem } from '../content';
import type { Core } from '../core';
import { now } from '../ids';
import { refuse } from '../refusal';
import { timeOutOf, type Account } from '../sessions';
import { captionOf } from './evidence';
import { COMPLAINT } from './reports';

const PEOPLE_PAGE = 30;
const OVERVIEW_MOST = 300;

export function accounts(core: Core): void {
  const { route, db, people, content } = core;

  route('/admin/user', ({ me, body }) => {
    const target =
      people.named({ username: body.target, user_id: body.user_id }) ?? refuse(404, 'User not found');
    const of = (kind: TakedownKind) => {
      const family = content.of(kind);
      // Lists go without the words that lie over a picture.
      return family?.ofAuthor(target.id, OVERVIEW_MOST).flatMap(({ id }) => family.find(id) ?? []) ?? [];
    };
    const [note] = of('note');
    const comments = (['comment_voice', 'comment_moment', 'comment_story'] as const).flatMap((kind) =>
      of(kind).map((item) => ({ ...toMedia(item), kind, text: item.text })),
    );
    const against = db.get<{ n: number }>(
      `SELECT count(DISTINCT ${COMPLAINT}) AS n FROM reports WHERE target_id = ? AND target_id <> ?`,
      target.id,
      me.id,
    );
    return {
      user: { banned: target.suspended_reason !== null, restricted: timeOutOf(target) },
      reports_against: against?.n ?? 0,
      note: note ? { ...toMedia(note), text: note.text } : null,
      stories: of('story').map(toPost),
      posts: of('voice').map(toPost),
      moments: of('moment').map(toPost),
      comments,
    };
  });

  route('/admin/users', ({ body }) => {
    const q = (check.optionalText(body.q, 'The search', { most: 100 }) ?? '').trim().replace(/^@/, '');
    const filter = check.oneOf(body.filter, ['all', 'restricted', 'suspended'], 'The filter');
    const offset = check.number(body.offset, 'The place in the list', { least: 0, whole: true });
    const chosen = `(username LIKE :q ESCAPE '\\' OR name LIKE :q ESCAPE '\\')
      AND (:filter <> 'suspended' OR suspended_reason IS NOT NULL)
      AND (:filter <> 'restricted' OR restricted_until > :now)`;
    const asked = { q: `%${q.replace(/[\\%_]/g, '\\$&')}%`, filter, now: now() };
    const rows = db.all<Account>(
      `SELECT * FROM accounts WHERE ${chosen} ORDER BY created_at DESC, id LIMIT ${PEOPLE_PAGE} OFFSET :offset`,
      { ...asked, offset },
    );
    const total = db.get<{ n: number }>(`SELECT count(*) AS n FROM accounts WHERE ${chosen}`, asked)?.n ?? 0;
    return { users: rows.map(toRow), total, has_more: offset + rows.length < total };
  });
}

function toPost(item: ContentItem): AdminPost {
  return { ...toMedia(item), caption: captionOf(item) };
}

function toMedia({ id, media_id, media_kind, poster_id, duration_s }: ContentItem): AdminMediaItem {
  return { id, media_id, media_kind, poster_id, duration_s };
}

function toRow(account: Account): AdminUserRow {
  const { id, username, name, created_at, suspended_reason } = account;
  const banned = suspended_reason !== null;
  return { user_id: id, username, name, created_at, banned, restricted: timeOutOf(account) };
}
