import type { VoiceProcessingState } from '#/contract/voice';
import type { Core } from '../core';
import { now } from '../ids';
import { spoken, transcribe, type Transcript } from './captions';
import { genresOf } from './genres';
import { voicePostRow, type VoicePostRow } from './view';

type Stage = VoiceProcessingState['stage'];

const AGAIN_MS = 10_000;

/** In seconds, at the pace meant for people. */
function stagesOf(duration: number): [Stage, number][] {
  return [
    ['queued', 1],
    ['transcribing', Math.min(15, Math.max(3, duration * 0.2))],
    ['finishing', 2],
  ];
}

/** How long a new recording is worked on, in seconds. */
export function processingTime({ settings }: Core, duration: number): number {
  return stagesOf(duration).reduce((sum, [, seconds]) => sum + seconds, 0) / settings.processingPace;
}

/** How far the work on a post has come; undefined once others can see it. */
export function processingOf(core: Core, row: VoicePostRow): VoiceProcessingState | undefined {
  const elapsed = Math.max(0, now() - row.created_at);
  if (row.ready_at !== null && row.ready_at <= now()) return undefined;
  const stages = stagesOf(row.duration_s);
  const whole = stages.reduce((sum, [, seconds]) => sum + seconds, 0);
  const done = elapsed * core.settings.processingPace;
  let end = 0;
  const stage = stages.find(([, seconds]) => done < (end += seconds))?.[0] ?? 'finishing';
  return {
    // A recogniser that takes its time holds the post where it is.
    stage: row.ready_at === null && stage === 'finishing' ? 'transcribing' : stage,
    progress: Math.min(0.98, done / whole),
    elapsed_s: elapsed,
  };
}

/** Works out what was said; the post is shown to others afterwards, with its words or without. */
export async function caption(core: Core, post: VoicePostRow, stop: AbortSignal): Promise<void> {
  const { id, author_id, media_id } = post;
  let heard: Transcript | null = null;
  try {
    heard = media_id === null ? null : await transcribe(core, media_id, author_id, stop);
  } catch (error) {
    if (!stop.aborted) console.error(`No caption for post ${id}:`, (error as Error).message);
  }
  while (!stop.aborted) {
    try {
      // The post may have been finished meanwhile: doing that again would change when it came out.
      if (voicePostRow(core, id)?.ready_at === null) finishPost(core, id, heard, now());
      return;
    } catch (error) {
      // The disk may be full for a while.
      console.error(`Post ${id} can't be finished yet:`, (error as Error).message);
    }
    await new Promise((resolve) => setTimeout(resolve, AGAIN_MS).unref());
  }
}

/** Ends the work on a post: others see it from then on, with what was said in it. */
export function finishPost(core: Core, id: string, heard: Transcript | null, at: number): void {
  const { db } = core;
  db.write(() => {
    db.run('UPDATE voice_posts SET ready_at = ? WHERE id = ?', at, id);
    if (!heard) return;
    db.run(
      `UPDATE voice_posts SET auto_caption = ?, auto_caption_lang = ?, auto_caption_words = ?,
         auto_caption_translated = ?, auto_caption_translated_words = ? WHERE id = ?`,
      spoken(heard.words),
      heard.lang,
      JSON.stringify(heard.words),
      heard.translated,
      JSON.stringify(heard.translated_words),
      id,
    );
    keepGenres(core, id);
  });
}

/** Which topics a post is found under, by its words and what was said. */
export function keepGenres(core: Core, id: string): void {
  const post = voicePostRow(core, id);
  if (!post) return;
  const genres = genresOf([post.caption, post.topic, post.auto_caption, post.auto_caption_translated]);
  core.db.run('DELETE FROM voice_genres WHERE post_id = ?', id);
  core.db.run(
    'INSERT INTO voice_genres (post_id, genre) SELECT ?, value FROM json_each(?)',
    id,
    JSON.stringify(genres),
  );
}
