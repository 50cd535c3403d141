import * as check from '../check';
import type { Core } from '../core';
import { refuse } from '../refusal';
import { addAct, addWatch } from './marks';
import { postStats } from './stats';
import { learnFrom, LESSONS, QUIET_LISTS } from './taste';
import { maySeePost, voicePostRow } from './view';

const VIEW_SECONDS = 3;
/** Whoever falls asleep with a short voice hears it more often: that counts as so many. */
const REPLAYS_MOST = 1000;
/** The lists that tell what was heard in them. */
const SOURCES = ['home', 'foryou', 'profile'];
/** What somebody can do with a post in a list, and how much that has taught already. */
const ACTIONS = {
  like: LESSONS.like,
  repost: LESSONS.repost,
  save: LESSONS.save,
  follow: 0,
  comment: 0,
  share_external: 0,
  profile_tap: 0,
};
const ACTION_NAMES = Object.keys(ACTIONS) as (keyof typeof ACTIONS)[];

/** What people hear: it is counted, ranks what they get next, and feeds the authors' analytics. */
export function serveListening(core: Core): void {
  const { route, db } = core;

  route('/posts/view', ({ me, body }) => {
    const id = check.id(body.post_id, 'The post');
    const post = voicePostRow(core, id);
    if (!post || !maySeePost(core, me.id, post)) refuse(404, "That post isn't there any more");
    // Its analytics leave authors out, too.
    if (post.author_id === me.id) return;
    db.run('UPDATE voice_posts SET views = views + 1 WHERE id = ?', id);
    postStats(core, 'voice', id, { views: post.views + 1 });
  });

  route('/feed/events', ({ me, body }) => {
    const named = check.optionalId(body.feed_id, 'The feed');
    const isMine = 'SELECT 1 FROM voice_feeds WHERE id = ? AND account_id = ?';
    const feed = named !== null && db.get(isMine, named, me.id) ? named : null;
    const source = SOURCES.find((each) => each === body.source) ?? 'other';
    const events = check.list(body.events, 'The events', (event) => readEvent(event), { most: 50 });
    for (const { post_id, listen_fraction, replays, actions } of events) {
      const post = voicePostRow(core, post_id);
      if (!post || post.author_id === me.id || !maySeePost(core, me.id, post)) continue;
      const watch_s = (listen_fraction + replays) * post.duration_s;
      const isView = listen_fraction > 0 && watch_s >= Math.min(VIEW_SECONDS, post.duration_s * 0.9);
      addWatch(core, {
        kind: 'voice',
        post_id,
        author_id: post.author_id,
        viewer_id: me.id,
        watch_s,
        replays,
        source: feed === null ? source : 'custom',
        is_view: isView,
        fraction: listen_fraction,
      });
      if (actions.includes('follow')) addAct(core, 'voice', post_id, 'follow', me.id);
      if (actions.includes('profile_tap')) addAct(core, 'voice', post_id, 'profile', me.id);
      const isOffered = listen_fraction > 0 || !QUIET_LISTS.includes(source);
      const heard = isView ? LESSONS.heard * listen_fraction : isOffered ? LESSONS.skipped : 0;
      // Each like, repost and save has taught the feed of everything already. Made in a custom feed, it teaches that
      // instead.
      const liked = feed === null ? 0 : sum(actions.map((action) => ACTIONS[action]));
      learnFrom(core, me.id, post_id, heard + liked, feed);
      learnFrom(core, me.id, post_id, -liked);
    }
  });
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

function readEvent(value: unknown) {
  const event = check.record(value, 'The event', { most: 2000 });
  return {
    post_id: check.id(event.post_id, 'The post'),
    listen_fraction: Math.min(1, check.number(event.listen_fraction, 'What was heard', { least: 0 })),
    replays: Math.min(REPLAYS_MOST, check.number(event.replays, 'The replays', { least: 0, whole: true })),
    actions: check.list(event.actions, 'The actions', (action) =>
      check.oneOf(action, ACTION_NAMES, 'The action'),
    ),
  };
}
