import { beforeEach, describe, expect, test } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import type { FeedEvent, VoicePage } from '#/contract/voice';
import { social } from '#/social';
import { withServer } from './server';

const server = withServer();
let me: SessionReply;
let author: SessionReply;
let count = 0;
let published = 0;

beforeEach(async () => {
  count += 1;
  published = Date.now() / 1000;
  server.app.db.run('DELETE FROM voice_posts');
  [me, author] = [await server.newAccount(`Listener ${count}`), await server.newAccount(`Author ${count}`)];
});

/** Posts whose ids are their captions, each a minute older than the one before. */
function publish(captions: string[], by = author, genre?: string): void {
  captions.forEach((caption) => {
    server.app.db.run(
      `INSERT INTO voice_posts (id, author_id, caption, topic, duration_s, created_at, ready_at)
       VALUES (?, ?, ?, '', 10, ?, 0)`,
      caption,
      by.user.user_id,
      caption,
      (published -= 60),
    );
    if (genre) server.app.db.run('INSERT INTO voice_genres VALUES (?, ?)', caption, genre);
  });
}
const idsOf = ({ posts }: VoicePage) => posts.map((post) => post.id);
const heard = (post_id: string, listen_fraction = 1): FeedEvent => ({
  post_id,
  listen_fraction,
  dwell_s: 10,
  replays: 0,
  actions: [],
  position: 0,
});

describe('the home feed', () => {
  test('is newest first and ends when nothing is left', async () => {
    publish(['a']);
    publish(['mine'], me);
    publish(['b', 'c']);
    const first = await social.feed(me.token, 'home', null, null, true, 3);
    expect(idsOf(first)).toEqual(['a', 'mine', 'b']);
    expect(first.more).toBe(true);
    const rest = await social.feed(me.token, 'home', null, idsOf(first), true, 3);
    expect(rest).toMatchObject({ posts: [{ id: 'c' }], more: false });
  });

  test('goes on behind the 300 posts that the client still names', async () => {
    const all = Array.from({ length: 330 }, (_, at) => `post${at}`);
    publish(all);
    const read: string[] = [];
    for (let more = true; more;) {
      const page = await social.feed(me.token, 'home', null, read.slice(-300), true, 50);
      read.push(...idsOf(page));
      more = page.more;
    }
    expect(read).toEqual(all);
  });

  test('leaves out blocked and private people and what nobody wants to see again', async () => {
    publish(['kept', 'refused']);
    publish(['blocked'], await server.newAccount(`Blocked ${count}`));
    const closed = await server.newAccount(`Closed ${count}`);
    publish(['closed'], closed);
    await social.setPrivacy(closed.token, true);
    await social.blockUser(me.token, { username: `blocked${count}` }, true);
    await social.postFeedback(me.token, 'refused', false);
    expect(idsOf(await social.feed(me.token))).toEqual(['kept']);
    await social.postFeedback(me.token, 'refused', true);
    expect(idsOf(await social.feed(me.token))).toEqual(['kept', 'refused']);
  });
});

describe('For You', () => {
  const forYou = (exclude: string[] = []) => social.feed(me.token, 'foryou', null, exclude, true, 5);

  test('lets heard posts sink to the end, and never loses them', async () => {
    publish(['a', 'b', 'c']);
    await social.feedEvents(me.token, [heard('a')], 'sid', null, 'foryou');
    expect(idsOf(await forYou())).toEqual(['b', 'c', 'a']);
    // On the home feed a voice that was only passed by is still to be heard.
    await social.feedEvents(me.token, [heard('b', 0)], 'sid', null, 'home');
    expect(idsOf(await forYou())).toEqual(['b', 'c', 'a']);
    await social.feedEvents(me.token, [heard('b'), heard('c')], 'sid', null, 'foryou');
    expect(idsOf(await forYou()).sort()).toEqual(['a', 'b', 'c']);
    expect(await forYou(['a', 'b', 'c'])).toEqual({ posts: [], more: false });
  });

  test('ends for a phone that has had more posts than it can name', async () => {
    const all = Array.from({ length: 330 }, (_, at) => `voice${at}`);
    publish(all);
    const read: string[] = [];
    for (let pages = 0, more = true; more; pages += 1) {
      expect(pages).toBeLessThan(40);
      const page = await social.feed(me.token, 'foryou', null, read.slice(-300), true, 15);
      const fresh = idsOf(page).filter((id) => !read.includes(id));
      await social.feedEvents(
        me.token,
        fresh.map((id) => heard(id)),
        'sid',
        null,
        'foryou',
      );
      read.push(...fresh);
      more = page.more && page.posts.length > 0;
    }
    expect([...read].sort()).toEqual([...all].sort());
    expect((await forYou()).posts).toHaveLength(5);
  });

  test('brings more of what was liked and less of what was skipped', async () => {
    const other = await server.newAccount(`Other ${count}`);
    publish(['liked', 'food'], author, 'food');
    publish(['skipped', 'sports'], other, 'sports');
    await social.like(me.token, 'liked', true);
    await social.feedEvents(me.token, [heard('liked'), heard('skipped', 0.01)]);
    server.app.db.run("UPDATE voice_posts SET created_at = created_at + 300 WHERE id = 'sports'");
    expect(idsOf(await forYou()).slice(0, 2)).toEqual(['food', 'sports']);
  });
});

describe('custom feeds', () => {
  test('hold posts on their topics and learn for themselves', async () => {
    const { id: song } = await social.createPost(author.token, { caption: 'A new song #guitar' });
    await social.createPost(author.token, { caption: 'Slow onions', topic: 'cooking' });
    const feed = await social.createFeed(me.token, ' Tunes ', ['music']);
    expect(feed).toMatchObject({ name: 'Tunes', genres: ['music'] });
    expect(idsOf(await social.feedPosts(me.token, feed.id))).toEqual([song]);

    const learned = () =>
      server.app.db.all(
        'SELECT topic FROM tastes WHERE account_id = ? AND feed_id = ?',
        me.user.user_id,
        feed.id,
      );
    await social.feedEvents(me.token, [heard(song)], 'sid', feed.id, 'foryou');
    expect(learned()).not.toEqual([]);
    await social.updateFeed(me.token, feed.id, { name: 'Songs' });
    expect(learned()).not.toEqual([]);
    expect(await social.updateFeed(me.token, feed.id, { name: 'Eat', genres: ['food'] })).toEqual({
      id: feed.id,
      name: 'Eat',
      genres: ['food'],
    });
    expect(learned()).toEqual([]);

    await expect(social.feedPosts(author.token, feed.id)).rejects.toThrow(/any more/);
    await social.deleteFeed(author.token, feed.id);
    expect((await social.myFeeds(me.token)).feeds).toHaveLength(1);
    await social.deleteFeed(me.token, feed.id);
    expect((await social.myFeeds(me.token)).feeds).toEqual([]);
  });

  test('never change For You', async () => {
    publish(['song'], author, 'music');
    const feed = await social.createFeed(me.token, 'Tunes', ['music']);
    await social.like(me.token, 'song', true);
    const event: FeedEvent = { ...heard('song'), actions: ['like', 'profile_tap'] };
    await social.feedEvents(me.token, [event], 'sid', feed.id, 'foryou');
    const weights = server.app.db.all<{ weight: number }>(
      "SELECT CAST(round(weight) AS INTEGER) AS weight FROM tastes WHERE account_id = ? AND topic = 'music' ORDER BY feed_id",
      me.user.user_id,
    );
    expect(weights).toEqual([{ weight: 0 }, { weight: 5 }]);
  });

  test('have limits', async () => {
    const { genres, max } = await social.feedGenres(me.token);
    const ids = genres.map(({ id }) => id);
    const make = (name: string, topics: string[]) => social.createFeed(me.token, name, topics);
    await expect(make('All', ids.slice(0, max + 1))).rejects.toThrow('up to 5 topics');
    await expect(make('None', [])).rejects.toThrow('at least one topic');
    await expect(make('x'.repeat(25), ['food'])).rejects.toThrow('too long');
    for (let made = 0; made < 10; made += 1) await make(`Feed ${made}`, ids.slice(0, max));
    await expect(make('One more', ['food'])).rejects.toThrow('up to 10 feeds');
  });
});
