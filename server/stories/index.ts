import type { StoryActivityEntry, StoryRingStatus } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import * as check from '../check';
import type { Core, Family } from '../core';
import { now } from '../ids';
import { unblocked } from '../people/rights';
import { refuse } from '../refusal';
import { serveComments } from './comments';
import { addContent, removeStory } from './content';
import { publishStory, tellStory } from './publish';
import { STORY_STEPS } from './schema';
import { canSeeStory, storyGroups, storyRings, storyRow, type StoryRow } from './view';

const GONE = "That story isn't there any more";
/** Of those who saw or liked a story, the newest are named; the others are only counted. */
const SHOWN_MOST = 500;

/** Photos, videos and voice notes that are shown for a day. */
export const stories: Family = {
  steps: STORY_STEPS,
  routes(core) {
    const seen = (me: string, value: unknown): StoryRow => {
      const id = check.id(value, 'The story');
      return (canSeeStory(core, me, id) && storyRow(core, id)) || refuse(404, GONE);
    };
    serveGroups(core);
    serveAudience(core, seen);
    serveAuthor(core);
    serveComments(core, seen);
    addContent(core);
  },
};

function serveGroups(core: Core): void {
  const { route, readRoute, db, people } = core;

  readRoute('/stories/tray', ({ me }) => {
    const followed = db.all<{ id: string }>(
      'SELECT followed_id AS id FROM follows WHERE follower_id = ?',
      me.id,
    );
    const [own, others] = [[me.id], followed.map(({ id }) => id)].map((ids) => storyGroups(core, me.id, ids));
    const newest = (group: { items: { created_at: number }[] }) => group.items.at(-1)?.created_at ?? 0;
    others!.sort((one, other) => Number(one.seen) - Number(other.seen) || newest(other) - newest(one));
    return { groups: [...own!, ...others!] };
  });

  route('/stories/of_user', ({ me, body }) => {
    const author = people.reach(me.id, body);
    return { group: storyGroups(core, me.id, [author.id])[0] ?? null };
  });

  route('/stories/ring_status', ({ me, body }) => {
    // Rows that the client made up itself carry ids that nobody has.
    const ids = check.list(body.user_ids, 'The people', check.looseText);
    const rings = storyRings(core, me.id, ids);
    const none: StoryRingStatus = { has_story: false, seen: false };
    return { status: Object.fromEntries(ids.map((id) => [id, rings.get(id) ?? none])) };
  });
}

/** What those who may see a story do with it. */
function serveAudience(core: Core, seen: (me: string, value: unknown) => StoryRow): void {
  const { route, db, people, emit } = core;

  route('/stories/view', ({ me, page, body }) => {
    const story = seen(me.id, body.story_id);
    const isFirst = db.run('INSERT OR IGNORE INTO story_views VALUES (?, ?, ?)', story.id, me.id, now()) > 0;
    if (!isFirst || story.author_id === me.id) return;
    emit(story.author_id, { type: 'story_activity' });
    // The viewer's other phones show the story's ring as seen, too.
    emit(me.id, { type: 'story_new' }, page);
  });

  route(
    '/stories/like',
    ({ me, body }) => {
      const story = seen(me.id, body.story_id);
      const on = check.flag(body.on, 'The like');
      const isChange = on
        ? db.run('INSERT OR IGNORE INTO story_likes VALUES (?, ?, ?)', story.id, me.id, now()) > 0
        : db.run('DELETE FROM story_likes WHERE story_id = ? AND account_id = ?', story.id, me.id) > 0;
      if (!isChange) return;
      const notice = { to: story.author_id, actor: me.id, kind: 'story_like', post_id: story.id } as const;
      if (on) people.notify({ ...notice, target: 'story' });
      else people.unnotify(notice);
      emit(story.author_id, { type: 'story_activity' });
    },
    { stopsInTimeout: true },
  );
}

/** What only the author may do. */
function serveAuthor(core: Core): void {
  const { route, db, people } = core;

  route('/stories/create', ({ me, body }) => publishStory(core, me.id, body), { stopsInTimeout: true });

  route('/stories/delete', ({ me, body }) => {
    const story = storyRow(core, check.id(body.story_id, 'The story'));
    // A second try of the same call finds the work done.
    if (!story) return;
    if (story.author_id !== me.id) refuse(403, 'You can only delete your own stories');
    removeStory(core, story);
  });

  route('/stories/comments_toggle', ({ me, body }) => {
    const off = check.flag(body.off, 'The choice');
    const { id } = own(me.id, body.story_id);
    const isChange = db.run(
      'UPDATE stories SET comments_off = :off WHERE id = :id AND comments_off <> :off',
      {
        id,
        off,
      },
    );
    // Phones that have the story already load it again.
    if (isChange > 0) tellStory(core, me.id, 'story_new');
    return { comments_off: off };
  });

  route('/stories/activity', ({ me, body }) => {
    const story = own(me.id, body.story_id);
    const entries = (table: 'story_views' | 'story_likes') => {
      const all = db.get<{ n: number }>(
        `SELECT count(*) AS n FROM ${table} WHERE story_id = ? AND account_id <> ?`,
        story.id,
        me.id,
      );
      const rows = db.all<{ id: string; liked: number }>(
        `SELECT account_id AS id,
           EXISTS (SELECT 1 FROM story_likes WHERE story_id = :story AND account_id = shown.account_id) AS liked
         FROM ${table} AS shown JOIN accounts ON accounts.id = account_id
         WHERE story_id = :story AND account_id <> :me AND suspended_reason IS NULL
           AND ${unblocked(':me', 'account_id')}
         ORDER BY shown.created_at DESC LIMIT ${SHOWN_MOST}`,
        { story: story.id, me: me.id },
      );
      const faces = people.summariesById(rows.map(({ id }) => id));
      return {
        count: all?.n ?? 0,
        people: rows.map(({ id, liked }): StoryActivityEntry => ({
          ...(faces.get(id) as UserSummary),
          liked: liked === 1,
        })),
      };
    };
    const views = entries('story_views');
    const likes = entries('story_likes');
    return { views: views.count, likes: likes.count, viewers: views.people, likers: likes.people };
  });

  route('/stories/hide', ({ me, body }) => {
    const person = people.named(body);
    if (!person || person.id === me.id) refuse(404, 'User not found');
    const on = check.flag(body.on, 'The choice');
    if (on) {
      db.run('INSERT OR IGNORE INTO story_hides VALUES (?, ?, ?)', me.id, person.id, now());
    } else {
      db.run('DELETE FROM story_hides WHERE owner_id = ? AND hidden_id = ?', me.id, person.id);
    }
    // Lets the person's strip of stories load again. The event is the usual one, so it doesn't tell of the hiding.
    core.emit(person.id, { type: on ? 'story_removed' : 'story_new' });
  });

  route('/stories/hidden', ({ me }) => {
    const rows = db.all<{ id: string }>(
      'SELECT hidden_id AS id FROM story_hides WHERE owner_id = ? ORDER BY created_at DESC',
      me.id,
    );
    return { users: people.summaries(rows.map(({ id }) => id)) };
  });

  function own(me: string, value: unknown): StoryRow {
    const story = storyRow(core, check.id(value, 'The story'));
    return story?.author_id === me ? story : refuse(404, GONE);
  }
}
