import type { MomentPost } from '#/contract/moments';
import * as check from '../check';
import type { Core, Family } from '../core';
import { countMarks, setMark, tellMark } from '../posts/marks';
import { countShareOutside } from '../posts/shares';
import { postStats } from '../posts/stats';
import { LESSONS } from '../posts/taste';
import { refuse } from '../refusal';
import { addContent, removeMoment } from './content';
import { createCutting } from './cutting';
import { serveFeeds } from './feeds';
import { serveLists } from './lists';
import { serveCreate } from './publish';
import { learnFrom } from './ranking';
import { MOMENT_STEPS } from './schema';
import { momentRecord, momentRow } from './view';
import { serveWatching } from './watching';

/** Photo and video posts. Their comments and analytics stand with those of voice posts. */
export const moments: Family = {
  steps: MOMENT_STEPS,
  routes(core) {
    serveCreate(core, createCutting(core));
    serveFeeds(core);
    serveLists(core);
    serveWatching(core);
    serveOne(core);
    addContent(core);
  },
};

/** What people do with one Moment. */
function serveOne(core: Core): void {
  const { route, people } = core;

  route('/visual/get', ({ me, body }) => seen(me.id, body.post_id));

  route('/visual/delete', ({ me, body }) => {
    const row = momentRow(core, check.id(body.post_id, 'The Moment'));
    // A second try of the same call finds the work done.
    if (!row) return;
    if (row.author_id !== me.id) refuse(403, 'You can only delete your own Moments');
    removeMoment(core, row);
  });

  route(
    '/visual/like',
    ({ me, page, body }) => {
      const { id, author } = seen(me.id, body.post_id);
      const on = check.flag(body.on, 'The like');
      const isChange = setMark(core, 'moment', id, me.id, 'like', on);
      const likes = countMarks(core, 'moment', id, 'like');
      if (isChange) {
        const notice = { to: author.user_id, actor: me.id, kind: 'visual_like', post_id: id } as const;
        if (on) people.notify({ ...notice, target: 'moment' });
        else people.unnotify(notice);
        if (on) learnFrom(core, me.id, id, LESSONS.like);
        tellMark(core, id, me.id, 'like', on, page);
        postStats(core, 'moment', id, { likes });
      }
      return { liked: on, likes };
    },
    { stopsInTimeout: true },
  );

  route('/visual/save', ({ me, page, body }) => {
    const { id } = seen(me.id, body.post_id);
    const on = check.flag(body.on, 'The choice');
    const isChange = setMark(core, 'moment', id, me.id, 'save', on);
    if (isChange) tellMark(core, id, me.id, 'save', on, page);
    if (isChange && on) learnFrom(core, me.id, id, LESSONS.save);
    return { saved: on };
  });

  route('/visual/share', ({ me, body }) => {
    countShareOutside(core, 'moment', seen(me.id, body.post_id).id, me.id);
  });

  route('/visual/feedback', ({ me, body }) => {
    const { id } = seen(me.id, body.post_id);
    const chosen = check.flag(body.interested, 'Your interest') ? 'interested' : 'not_interested';
    for (const mark of ['interested', 'not_interested'] as const) {
      const isChange = setMark(core, 'moment', id, me.id, mark, mark === chosen);
      if (isChange && mark === chosen) learnFrom(core, me.id, id, LESSONS[mark]);
    }
  });

  function seen(me: string, value: unknown): MomentPost {
    const id = check.id(value, 'The Moment');
    return momentRecord(core, me, id) ?? refuse(404, "That Moment isn't there any more");
  }
}
