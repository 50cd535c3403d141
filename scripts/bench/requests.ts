// What a call costs the phone beside the wire: from `social` to the parsed reply, with a network that answers at once.
import { loadConfigFromFile, runnerImport } from 'vite';
import type * as Social from '#/social';
import { percentile, print, sized } from '../figures';

/**
 * The app's own request code runs here in Node, with fetch replaced by a function that hands back
 * a prepared text. What remains in the times is the work around the request, including the parsing
 * of the reply. Calls run one at a time, so they don't compete for the processor.
 */
const ROUNDS = sized(3_000, 100);
const POST = {
  ...{ id: 'b7a1c0d2e3f4a5b6c7d8', caption: 'A morning on the water', topic: 'sea boats', media_id: 'm' },
  author: { user_id: '1', username: 'bo', name: 'Bo Berg', avatar_kind: null, avatar_ref: null, ring: null },
  ...{ duration_s: 31.5, likes: 12, liked: false, following: true, mine: false, created_at: 1_700_000_000 },
  auto_caption_words: Array.from({ length: 60 }, (_, i) => ({
    word: 'word',
    start: i / 2,
    end: i / 2 + 0.4,
  })),
};

async function main() {
  // The path is relative, so the script has to be started from the project's root. The aliases and
  // constants found there are passed on below, since the import itself reads no configuration.
  const tests = await loadConfigFromFile({ command: 'serve', mode: 'test' }, 'vitest.config.mts');
  const { module } = await runnerImport<typeof Social>('/src/social.ts', {
    configFile: false,
    logLevel: 'error',
    resolve: tests?.config.resolve,
    define: tests?.config.define,
  });
  const { post, social } = module;
  const measure = async (name: string, reply: object, call: () => Promise<unknown>) => {
    // Turned into text once, outside the timed loop, so that making the reply isn't counted.
    const text = JSON.stringify(reply);
    const answer = { status: 200, text: async () => text };
    // Replaced for the whole process, and again by each measurement, so measurements mustn't
    // overlap.
    globalThis.fetch = async () => answer as Response;
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const start = performance.now();
      await call();
      times.push(performance.now() - start);
    }
    print(`${name}, median`, percentile(times, 0.5), 'ms');
    print(`${name}, 99 of 100`, percentile(times, 0.99), 'ms');
  };
  await measure('a write', {}, () => social.like('token', POST.id, true));
  await measure('a chat read, whose second copy stands ready', {}, () =>
    post('/dm/list', { token: 'token' }),
  );
  await measure(
    'a feed page of 15 posts, 60 timed words each',
    { posts: Array(15).fill(POST), more: true },
    () => social.feed('token'),
  );
}

void main();
