// What the server needs for the calls that grow with use: insights of a popular post, many chats, comments, people.
import type { Body, Path } from '#/contract';
import type { App } from '../../server/app';
import { addUpAnew } from '../../server/posts/sums';
import { startServer } from '../../tests/server';
import { percentile, print } from '../figures';

/**
 * `COMMENTS`, `CHATS` and `PLAYLIST` must stay within `VIEWERS`, since their rows name the people
 * p1, p2 and so on, of whom there are only that many.
 */
const VIEWS = 100_000;
const VIEWERS = 20_000;
const CHATS = 300;
const COMMENTS = 1_000;
const TAGGED = 20_000;
const PLAYLIST = 1_000;
const TIMES = 15;

async function main() {
  const server = await startServer();
  const { app } = server;
  const { token, user } = await server.newAccount('Author');
  // Hands the request straight to the server's routes without a network between, so the times are
  // the server's own. A reply other than 200 throws, or a quick refusal would be measured as a
  // fast answer.
  const call = async <P extends Path>(path: P, body: Body<P>) => {
    const reply = await app.fastify.inject({ method: 'POST', url: path, payload: { ...body, token } });
    if (reply.statusCode !== 200) throw new Error(`${path}: ${reply.body}`);
    return reply.json<{ id: string }>();
  };
  const post = { caption: 'Popular', topic: '', duration_s: 0, audio_ref: null };
  // The post comes from a real call, so that `fill` has an id to hang the views and comments on.
  const { id: post_id } = await call('/posts/create', post);
  fill(app, user.user_id, post_id);

  // The calls run one after another, so none waits for its neighbour. The median keeps a slow
  // first call from deciding the result. Reading the reply's JSON is part of the time.
  const measure = async <P extends Path>(name: string, path: P, body: Body<P>) => {
    const times: number[] = [];
    for (let time = 0; time < TIMES; time += 1) {
      const started = performance.now();
      await call(path, body);
      times.push(performance.now() - started);
    }
    print(name, percentile(times, 0.5), 'ms');
  };
  await measure(`insights of ${VIEWS} views`, '/posts/analytics', { post_id });
  await measure(`list of ${CHATS} chats`, '/dm/list', {});
  await measure(`${COMMENTS} comments`, '/posts/comments', { post_id });
  await measure(`people to follow, of ${VIEWERS}`, '/people/suggested', { limit: 20 });
  await measure(`a hashtag of ${TAGGED} Moments`, '/visual/tag', { tag: 'sea', before: null });
  await measure(`a playlist of ${PLAYLIST} voices`, '/playlists/posts', { playlist_id: 'playlist' });
  await server.close();
}

function fill({ db }: App, me: string, post: string): void {
  // Opens a statement with a table of the numbers 1 to `most`; the INSERT that follows takes its
  // rows from there.
  const numbers = (most: number) =>
    `WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${most})`;
  db.write(() => {
    db.run(`${numbers(VIEWERS)} INSERT INTO accounts
        (id, username, name, password, birth_date, gender, created_at, invite_code)
      SELECT 'p' || n, 'p' || n, 'Person ' || n, '', 1960 + n % 50 || '-05-05', 'female', n, 'p' || n FROM numbers`);
    // 7919 shares no factor with 20,000, so the followed people are all different: n = 1 gives
    // p7920, n = 3 gives p3758 and n = 20,000 gives p1. Nobody is paired with themselves.
    db.run(
      `${numbers(VIEWERS)} INSERT INTO follows SELECT 'p' || n, 'p' || (1 + n * 7919 % ${VIEWERS}), n FROM numbers`,
    );
    db.run(`INSERT INTO follows SELECT ?, 'p' || value, value FROM json_each('[1,2,3,4,5,6,7,8,9,10]')`, me);
    // Five views for each of the 20,000 viewers. Dividing by 100.0 keeps the fraction, where whole
    // numbers would give 0 throughout. `n / 40` is a whole division, which puts 40 views into a
    // second and spreads them over the last 2,500 seconds.
    db.run(
      `${numbers(VIEWS)} INSERT INTO post_watches
         (kind, post_id, author_id, viewer_id, source, is_view, watch_s, fraction, replays, created_at)
       SELECT 'voice', :post, :me, 'p' || (1 + n % ${VIEWERS}), 'home', 1, 10, (n % 100) / 100.0, 0, unixepoch() - n / 40
       FROM numbers`,
      { post, me },
    );
    db.run(
      `${numbers(COMMENTS)} INSERT INTO comments (id, kind, post_id, author_id, text, duration_s, created_at)
       SELECT 'c' || n, 'voice', ?, 'p' || n, 'So true', 0, n FROM numbers`,
      post,
    );
    db.run(`${numbers(CHATS)} INSERT INTO threads (id, created_at) SELECT 't' || n, n FROM numbers`);
    // Two passes give each chat a row for the author's side and one for the peer's.
    for (const [user, peer] of [
      [':me', "'p' || n"],
      ["'p' || n", ':me'],
    ]) {
      db.run(
        `${numbers(CHATS)} INSERT INTO thread_sides (thread_id, user_id, peer_id, accepted)
         SELECT 't' || n, ${user}, ${peer}, 1 FROM numbers`,
        { me },
      );
    }
    // Twenty messages for each chat. Chat and sender use the same number, so the sender is the
    // chat's own peer: n = 301 is from p2 in t2.
    db.run(`${numbers(CHATS * 20)} INSERT INTO messages
        (id, chat_id, sender_id, kind, text, duration_s, created_at)
      SELECT 'm' || n, 't' || (1 + n % ${CHATS}), 'p' || (1 + n % ${CHATS}), 'text', 'hello', 0, n FROM numbers`);
    db.run(`${numbers(TAGGED)} INSERT INTO moments
        (id, author_id, caption, tags, media_kind, source_id, media_id, duration_s, created_at, ready_at)
      SELECT 'v' || n, 'p' || (1 + n % ${VIEWERS}), '#sea', '["sea"]', 'image', 's' || n, 'm' || n, 0, n, n FROM numbers`);
    // The tag is stored twice, in the Moment's own list and here as a row for each Moment; the two
    // have to agree.
    db.run(`${numbers(TAGGED)} INSERT INTO moment_tags SELECT 'sea', 'v' || n FROM numbers`);
    db.run(`${numbers(PLAYLIST)} INSERT INTO voice_posts
        (id, author_id, caption, topic, duration_s, created_at, ready_at)
      SELECT 'w' || n, 'p' || n, 'Listen', '', 0, n, n FROM numbers`);
    db.run(`INSERT INTO playlists (id, account_id, name, created_at) VALUES ('playlist', ?, 'Long', 0)`, me);
    db.run(
      `${numbers(PLAYLIST)} INSERT INTO playlist_posts (playlist_id, post_id, added_at) SELECT 'playlist', 'w' || n, n FROM numbers`,
    );
    // Must come after the inserts, since it can only take in rows that are already there.
    addUpAnew(db);
  });
}

main().catch((error: unknown) => {
  console.error(error);
  process.exit(1);
});
