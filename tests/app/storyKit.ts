import { readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import type { Body } from '#/contract';
import type { StoryOverlay } from '#/contract/overlays';
import type { TestServer } from '../server';
import { upload } from './calls';
import type { Person } from './fixtures';

/** A sound that keeps a story on show for as long as a test needs it, also on a busy machine. */
export const LONG: StoryOverlay = { type: 'voice', duration_s: 59, y: 0.2 };

const SAMPLES = join(__dirname, '..', '..', 'server', 'demo');
const TYPES = new Map([
  ['.jpg', { type: 'image/jpeg', kind: 'image' }],
  ['.mp4', { type: 'video/mp4', kind: 'video' }],
  ['.m4a', { type: 'audio/mp4', kind: 'audio' }],
] as const);

/** Uploads one of the sample world's files. */
export async function uploadSample(server: TestServer, owner: Person, file: string) {
  const { type, kind } = TYPES.get(extname(file) as '.jpg')!;
  const media_id = await upload(server, owner, type, readFileSync(join(SAMPLES, file)));
  return { media_id, kind };
}

/** Posts one of the sample world's files as a story. Answers the ids of the story and of its media. */
export async function postStory(
  server: TestServer,
  author: Person,
  file: string,
  more: Partial<Body<'/stories/create'>> = {},
): Promise<{ id: string; media_id: string }> {
  const { media_id, kind } = await uploadSample(server, author, file);
  const bare = { caption: '', background: null, overlays: null };
  await author.call('/stories/create', { ...bare, media_id, kind, ...more });
  const { group } = await author.call('/stories/of_user', { username: author.user.username });
  return { id: group!.items.at(-1)!.id, media_id };
}
