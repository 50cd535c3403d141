// Feed pages and analytics with 1,000 accounts, 10,000 voice posts and half a million times that one was heard.
import type { Body, Path } from '#/contract';
import { GENRES } from '../../server/posts/genres';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

const ACCOUNTS = sized(1000, 50);
const POSTS = sized(10_000, 1_000);
const WATCHES = sized(500_000, 2_000);
const ROUNDS = sized(60, 3);

async function main() {
  const server = await startServer();
  const anna = await server.newAccount('Anna');
  fill(server.app.db, anna.user.user_id);

  // The type parameter ties the bodies to the path. They take turns by round: with two of them,
  // even rounds send the first and odd rounds the second.
  async function measure<P extends Path>(what: string, path: P, bodies: Body<P>[]) {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const payload = { token: anna.token, ...bodies[round % bodies.length] };
      const begun = performance.now();
      // The request is handed to the server inside this process, without a network connection, so
      // the time is that of handling it.
      const reply = await server.app.fastify.inject({ method: 'POST', url: path, payload });
      times.push(performance.now() - begun);
      // A refused request could be quick and would spoil the figures, so it ends the run.
      if (reply.statusCode !== 200) throw new Error(`${path}: ${reply.body}`);
    }
    print(`${what}, median`, percentile(times, 0.5), 'ms');
    print(`${what}, 99 of 100`, percentile(times, 0.99), 'ms');
  }

  // The newest 300 posts: with 10,000 of them, post10000 down to post9701.
  const exclude = Array.from({ length: 300 }, (_, at) => `post${POSTS - at}`);
  const page = { before: null, paged: true };
  await measure('home feed', '/feed', [
    { ...page, scope: 'home', exclude: null },
    { ...page, scope: 'home', exclude },
  ]);
  await measure('For You', '/feed', [
    { ...page, scope: 'foryou', exclude: null, limit: 5 },
    { ...page, scope: 'foryou', exclude, limit: 4, requeue: true },
  ]);
  // The feed takes the first two genres, stored as JSON. The spread hands over the values in the
  // order of the question marks.
  server.app.db.run(
    'INSERT INTO voice_feeds (id, account_id, name, genres, created_at) VALUES (?, ?, ?, ?, 0)',
    ...['feed1', anna.user.user_id, 'Mine', JSON.stringify([GENRES[0]?.id, GENRES[1]?.id])],
  );
  await measure('custom feed', '/feeds/posts', [{ feed_id: 'feed1', exclude, limit: 4 }]);
  // This is the newest post, to which the filling below sends every hundredth watch.
  await measure('analytics of a busy post', '/posts/analytics', [{ post_id: `post${POSTS}` }]);
  await server.close();
}

/** Anna wrote the newest post, which a hundredth of all listening went to, and has heard most of the others. */
function fill(db: Awaited<ReturnType<typeof startServer>>['app']['db'], anna: string) {
  // Gives the head of a statement that counts n from 1 to the given number. The rest of the
  // statement then makes its rows from n, so they come out alike on every run, apart from times
  // taken from the clock.
  const numbers = (count: number) =>
    `WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${count})`;
  db.write(() => {
    // Birth years run from 1960 to 2009, and the comparison n % 10 = 0 yields 1 for every tenth
    // account, which makes it private.
    db.run(
      `${numbers(ACCOUNTS)}
       INSERT INTO accounts (id, username, name, password, birth_date, created_at, gender, invite_code, is_private)
       SELECT 'user' || n, 'user' || n, 'User ' || n, '', (1960 + n % 50) || '-04-12', unixepoch(),
         CASE n % 3 WHEN 0 THEN 'female' WHEN 1 THEN 'male' ELSE '' END, 'code' || n, n % 10 = 0 FROM numbers`,
    );
    // No columns are named here, so the values go by the order in the table. Half the accounts
    // stand first with Anna second; the next statement puts Anna first with a third of them.
    db.run(
      `${numbers(ACCOUNTS)} INSERT INTO follows SELECT 'user' || n, ?, 0 FROM numbers WHERE n % 2 = 0`,
      anna,
    );
    db.run(
      `${numbers(ACCOUNTS)} INSERT INTO follows SELECT ?, 'user' || n, 0 FROM numbers WHERE n % 3 = 0`,
      anna,
    );
    // Posts lie 300 s apart and the highest number is the newest, made now. Numbers that divide by
    // 1000 are Anna's, so with 10,000 posts she has ten.
    db.run(
      `${numbers(POSTS)}
       INSERT INTO voice_posts (id, author_id, caption, topic, media_id, duration_s, created_at, ready_at)
       SELECT 'post' || n, CASE WHEN n % 1000 = 0 THEN ? ELSE 'user' || (1 + n % ${ACCOUNTS}) END,
         'Post ' || n, '', 'media' || n, 30, unixepoch() - (${POSTS} - n) * 300, 0 FROM numbers`,
      anna,
    );
    // Each genre takes the posts whose rowid leaves its own position as remainder, so a post falls
    // to exactly one of them.
    GENRES.forEach(({ id }, at) =>
      db.run(
        `INSERT INTO voice_genres SELECT id, ? FROM voice_posts WHERE rowid % ${GENRES.length} = ?`,
        ...[id, at],
      ),
    );
    // A viewer stays the same for a hundred numbers, as n / 100 is a whole division, while n * 7
    // moves on through the posts: n = 203 is user3 hearing post1422. When n divides by 100 the
    // newest post is heard, and whenever n % 51 is 1 the viewer is Anna. The seconds n % 31 go
    // with their share of 30, so 15 stands beside 0.5. The times fall within the last day.
    db.run(
      `${numbers(WATCHES)}
       INSERT INTO post_watches
       SELECT 'voice', post, author, viewer, 'home', n % 4 > 0, n % 31, (n % 31) / 30.0, 0, unixepoch() - n % 86400 FROM (
         SELECT n, posts.id AS post, posts.author_id AS author,
           CASE WHEN n % 51 = 1 THEN ? ELSE 'user' || (1 + (n / 100) % ${ACCOUNTS}) END AS viewer
         FROM numbers JOIN voice_posts AS posts
           ON posts.id = 'post' || CASE WHEN n % 100 = 0 THEN ${POSTS} ELSE 1 + n * 7 % ${POSTS} END)`,
      anna,
    );
    // The same viewer can hear the same post twice, as n = 5 and n = 100005 both give user1 and
    // post36. IGNORE skips a mark that is already there, where a plain insert could fail and stop
    // the filling.
    db.run(
      `INSERT OR IGNORE INTO post_marks SELECT kind, post_id, 'like', viewer_id, created_at FROM post_watches
       WHERE rowid % 5 = 0`,
    );
    // Joining the accounts with the numbers 0 to 99 gives a hundred rows each. They stand for
    // hours counted since 1970, five apart, and reach back 495 hours from now.
    db.run(
      `${numbers(ACCOUNTS)}
       INSERT INTO active_hours SELECT 'user' || n, unixepoch() / 3600 - hours.value * 5 FROM numbers
       JOIN json_each(?) AS hours`,
      JSON.stringify(Array.from({ length: 100 }, (_, at) => at)),
    );
  });
}

void main();
