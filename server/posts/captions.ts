import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { CaptionWord } from '#/contract/voice';
import type { Core } from '../core';
import { createTurns } from '../turns';

/** What was said in a recording. */
export interface Transcript {
  lang: string;
  words: CaptionWord[];
  /** English, for another language; "" without a translation. */
  translated: string;
  translated_words: CaptionWord[];
}

const LONGEST_MS = 10 * 60_000;
const LARGEST_OUTPUT = 32 * 1024 * 1024;
const run = promisify(execFile);
/** Each keeps several cores busy. One is kept for others than who has sent many. */
const inTurn = createTurns(3, 2);
/** By recording: later requests for it wait for the same answer. */
const running = new Map<string, Promise<Transcript | null>>();

/**
 * Asks the recogniser that the settings name; null without one. Its command gets the sound file's path as
 * the last argument and prints either [{word, start, end}] or {lang, words, translated, translated_words}.
 */
export function transcribe(
  core: Core,
  mediaId: string,
  whose: string,
  stop?: AbortSignal,
): Promise<Transcript | null> {
  const known = running.get(mediaId);
  if (known) return known;
  const work = inTurn(() => listen(core, mediaId, stop), whose).finally(() => running.delete(mediaId));
  running.set(mediaId, work);
  return work;
}

async function listen(
  { settings, media }: Core,
  mediaId: string,
  stop?: AbortSignal,
): Promise<Transcript | null> {
  const [program, ...options] = settings.captions?.trim().split(/\s+/) ?? [];
  if (!program) return null;
  const path = media.path({ id: mediaId });
  const { stdout } = await run(program, [...options, path], {
    timeout: LONGEST_MS,
    maxBuffer: LARGEST_OUTPUT,
    signal: stop,
  });
  return readTranscript(JSON.parse(stdout));
}

export function spoken(words: CaptionWord[]): string {
  return words.map(({ word }) => word).join(' ');
}

function readTranscript(printed: unknown): Transcript {
  const found = (Array.isArray(printed) ? { words: printed } : printed) as Record<string, unknown> | null;
  if (!Array.isArray(found?.words)) throw new Error('The recogniser printed no list of words');
  const translatedWords = readWords(found.translated_words);
  return {
    lang: typeof found.lang === 'string' ? found.lang : 'en',
    words: readWords(found.words),
    translated: typeof found.translated === 'string' ? found.translated : spoken(translatedWords),
    translated_words: translatedWords,
  };
}

function readWords(value: unknown): CaptionWord[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((each: Partial<CaptionWord> | null): CaptionWord[] => {
    if (typeof each?.word !== 'string' || !Number.isFinite(each.start)) return [];
    const { word, start, end } = each as CaptionWord;
    return [Number.isFinite(end) ? { word, start, end } : { word, start }];
  });
}
