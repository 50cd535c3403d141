import type { PollEvent } from '#/contract/events';
import type { UserSummary } from '#/contract/user';
import * as check from '../check';
import type { Family } from '../core';
import { momentRecords } from '../moments/view';
import { servedTo } from './stats';
import { voicePostRecords } from './view';

const MOST = 200;

/** What a page that was away had on show: it is told only of what changes while it is there. */
export const missed: Family = {
  routes(core) {
    const { readRoute, people } = core;

    readRoute('/poll/missed', ({ me, body }) => {
      const ids = check.list(body.posts, 'The posts', check.id, { most: MOST });
      const shown = check.list(body.people, 'The people', check.id, { most: MOST });
      const posts = [...voicePostRecords(core, me.id, ids), ...momentRecords(core, me.id, ids, true)];
      const there = new Set(posts.map(({ id }) => id));
      return {
        events: [
          ...ids.filter((id) => !there.has(id)).map((id): PollEvent => ({ type: 'post_removed', id })),
          ...posts.map(({ id, liked, saved, ...post }): PollEvent => {
            const reposted = 'reposted' in post ? post.reposted : undefined;
            return { type: 'post_mark', id, liked, saved, reposted };
          }),
          {
            type: 'post_stats',
            items: posts.map(({ id, likes, comments, shares, views, ...post }) => {
              const reposts = 'reposts' in post ? post.reposts : undefined;
              return { id, likes, comments, shares, views, reposts };
            }),
          },
          ...people.summaries(shown).flatMap((user) => eventsOf(me.id, user)),
        ],
      };
    });

    function eventsOf(me: string, user: UserSummary): PollEvent[] {
      const { user_id } = user;
      if (people.blocks(user_id, me)) return [];
      servedTo(core, 'person', user_id, me);
      const tie: PollEvent = { type: 'tie', user_id, following: people.follows(me, user_id) };
      return [{ type: 'person', user }, people.blocks(me, user_id) ? { ...tie, blocked: true } : tie];
    }
  },
};
