import type { Take } from '#/platform/recorder';
import type { Outgoing, TakeState } from '../voice/take';
import { changeBegun, dropBegun, keepBegun, takeUpBegun } from './begun';

interface BegunVoice<Words> extends Partial<Take> {
  seconds: number;
  shape: number[] | null;
  words: Words;
}

export function keepBegunVoice<Words>(
  owner: string,
  { take, seconds, shape }: TakeState,
  words: Words,
): void {
  if (take) keepBegun('Voice', owner, { ...take, seconds, shape, words } satisfies BegunVoice<Words>);
}

/** Stores new words at once: a browser's page that closes has no time left for it. */
export function keepBegunWords<Words>(owner: string, words: Words): void {
  changeBegun('Voice', owner, { words });
}

/** Hands over what an earlier run of the app has left, and what another tab has once that is gone. */
export function takeUpBegunVoice<Words>(
  owner: string,
  show: (voice: Outgoing, words: Words) => Promise<boolean>,
): Promise<void> {
  return takeUpBegun<BegunVoice<Words>>(
    'Voice',
    owner,
    async ({ uri, mimeType = '', seconds, shape, words }) => {
      if (uri) return show({ seconds, shape, file: Promise.resolve({ uri, mimeType }) }, words);
      // Without its recording nothing is left of it.
      dropBegun('Voice', owner);
      return true;
    },
  );
}
