import type { ReportedKind } from '#/contract/admin';
import type { ReportReason } from '#/contract/reports';
import * as check from '../check';
import { contentItem, type ContentItem } from '../content';
import type { Family } from '../core';
import { newId, now } from '../ids';
import { keepFiles } from '../media/kept';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { filesOf, keptOf } from './evidence';
import { itemOf, REPORT_STEPS, type ReportRow } from './reports';

const REASONS: ReportReason[] = [
  'child_safety',
  'nudity_or_sexual_content',
  'violence_or_dangerous_content',
  'bullying_or_harassment',
  'hate_speech_or_symbols',
  'spam_or_scam',
  'self_harm',
  'pretending_to_be_someone',
  'something_else',
];
const SHOTS_MOST = 5;
const DELETED = 'Reported for a post or comment of theirs that has been deleted.';

/** What a report names. */
interface About {
  /** null for an account. */
  contentId: string | null;
  /** Refuses when it is gone. */
  find(): Found;
  /** Whether an earlier report is about the same. */
  isIn(report: ReportRow): boolean;
}

interface Found {
  author: Account;
  /** As it is now: a later edit or deletion must not empty the report. */
  item: ContentItem;
}

export const reports: Family = {
  steps: REPORT_STEPS,
  routes(core) {
    const { route, db, people, content, media } = core;
    route('/posts/report', ({ me, body }) => file(me, body, item(me, 'voice', body.post_id, body.author_id)));
    route('/visual/report', ({ me, body }) =>
      file(me, body, item(me, 'moment', body.post_id, body.author_id)),
    );
    route('/comment/report', ({ me, body }) => {
      const kind = check.oneOf(
        body.kind,
        ['comment_voice', 'comment_moment', 'comment_story'],
        'The comment',
      );
      file(me, body, item(me, kind, body.comment_id, body.author_id));
    });
    // What the reporter's phone says it showed stands beside the stored words: it could be made up.
    route('/message/report', ({ me, body }) => file(me, body, item(me, 'chat', body.message_id)));
    route('/user/report', ({ me, body }) => {
      const author = people.named(body);
      file(me, body, {
        contentId: null,
        find: () => (author ? { author, item: profileItem(author) } : refuse(404, 'User not found')),
        isIn({ content_id, target_id, target }) {
          if (content_id !== null) return false;
          if (author) return author.id === target_id;
          const named = body.user_id || body.username;
          return named === target_id || named === target;
        },
      });
    });

    // Older reports kept nothing: what they are about may still be there.
    const bare = "SELECT * FROM reports WHERE status = 'open' AND item IS NULL AND content_id IS NOT NULL";
    for (const { id, kind, content_id, reason } of db.all<ReportRow>(bare)) {
      const found = content.of(kind)?.find(content_id!);
      if (!found?.exists) continue;
      if (reason === 'child_safety') keepFiles(core, id, filesOf(core, found));
      db.run('UPDATE reports SET item = ? WHERE id = ?', JSON.stringify(keptOf(core, found)), id);
    }

    function item(me: Account, kind: ReportedKind, value: unknown, theirs?: unknown): About {
      const contentId = check.id(value, 'What you report');
      const authorId = check.optionalId(theirs, 'The author');
      return {
        contentId,
        find() {
          const family = content.of(kind);
          // Nobody gets out of a report by blocking whoever writes it. What others wrote to each other is private.
          const isOpen = kind !== 'chat' || family?.canSee(me.id, contentId);
          const found = isOpen ? family?.find(contentId) : null;
          const author = people.byId(found?.author_id ?? authorId ?? '');
          if (!author) refuse(404, "That isn't there any more");
          if (found) return { author, item: found };
          // Nor by deleting it. That it was theirs the reporter alone says, so the report is about them.
          const profile = profileItem(author);
          return { author, item: { ...profile, text: `${DELETED}\n${profile.text}`.trim() } };
        },
        isIn: ({ content_id }) => content_id === contentId,
      };
    }

    function file(me: Account, body: Record<string, unknown>, about: About): void {
      const reason = check.oneOf(body.reason, REASONS, 'The reason');
      const detail = check.optionalText(body.detail, 'What happened', { most: 4000 }) ?? '';
      const shown = check.optionalText(body.snapshot, 'The message', { most: 10_000 }) ?? '';
      const shots = check.list(body.shots, 'The screenshots', check.id, { most: SHOTS_MOST });
      if (shots.length === 0 && reason !== 'child_safety') refuse(400, 'Add at least one screenshot');
      for (const shot of shots) media.own(me.id, shot, 'image');
      const clientId = check.optionalId(body.client_id, 'The id of the report');
      // Sent once more because the reply was lost, perhaps with other words and screenshots by now: whoever has dealt
      // with it meanwhile hasn't seen those.
      const again = db.get<ReportRow>(
        'SELECT * FROM reports WHERE reporter_id = ? AND client_id = ?',
        me.id,
        clientId,
      );
      if (again) {
        if (!about.isIn(again)) refuse(409, 'That report was about something else');
        // Its author may have changed or deleted it meanwhile.
        const item = itemOf(again) ?? about.find().item;
        db.run(
          `UPDATE reports SET reason = ?, detail = ?, shots = ?,
             status = CASE status WHEN 'escalated' THEN status ELSE 'open' END
           WHERE id = ?`,
          reason,
          detail,
          JSON.stringify(shots),
          again.id,
        );
        if (reason === 'child_safety' && again.status !== 'escalated')
          keepFiles(core, again.id, filesOf(core, item));
        return;
      }
      const { author, item: whole } = about.find();
      const { kind } = whole;
      if (author.id === me.id) refuse(400, "You can't report yourself");
      const item = keptOf(core, whole);
      const id = newId();
      const words = kind === 'chat' ? item.text : '';
      db.insert('reports', {
        id,
        kind,
        content_id: about.contentId,
        target_id: author.id,
        target: author.username,
        target_name: author.name,
        reporter_id: me.id,
        reporter: me.username,
        reason,
        detail,
        shots: JSON.stringify(shots),
        snapshot: kind === 'chat' ? shown || words : '',
        words,
        item: JSON.stringify(item),
        client_id: clientId,
        created_at: now(),
      });
      if (reason === 'child_safety') keepFiles(core, id, filesOf(core, item));
    }
  },
};

function profileItem({ id, name, bio, avatar_kind, avatar_ref, intro_ref }: Account): ContentItem {
  const picture = avatar_kind === 'photo' ? avatar_ref : null;
  return contentItem(
    'user',
    { id, author_id: id },
    {
      ...{ caption: name, text: bio, media_id: picture ?? intro_ref },
      media_kind: picture === null ? 'audio' : 'image',
      more_media: intro_ref === null ? [] : [intro_ref],
    },
  );
}
