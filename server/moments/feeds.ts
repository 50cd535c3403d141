import type { Core } from '../core';
import { readPage, serveCustomFeeds } from '../posts/customFeeds';
import { rankedPage } from './ranking';

const PAGE = 10;

/** The feed of everything, and the feeds that people put together from topics. */
export function serveFeeds(core: Core): void {
  const own = serveCustomFeeds(core, '/visual/feeds', { feeds: 'moment_feeds', tastes: 'moment_tastes' });

  core.readRoute('/visual/feed', ({ me, body }) => rankedPage(core, me.id, null, readPage(body, PAGE)));

  core.readRoute('/visual/feeds/posts', ({ me, body }) =>
    rankedPage(core, me.id, own(me.id, body.feed_id), readPage(body, PAGE)),
  );
}
