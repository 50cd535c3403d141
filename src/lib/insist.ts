import { pause } from './pause';

/** The server said nothing: it may have taken the request, or never got it. */
export class NoAnswer extends Error {}
/** The request had arrived earlier, and its author has deleted since what it made. */
export class TakenBack extends Error {}

const TRIES = 3;
const AGAIN_MS = 700;

/** Sends again what the server didn't answer and may take twice, such as a like, as long as it is wanted. */
export async function insist<Reply>(
  send: () => Promise<Reply>,
  isWanted: () => boolean = () => true,
  most = TRIES,
): Promise<Reply> {
  for (let tries = 1; ; tries += 1) {
    try {
      return await send();
    } catch (error) {
      if (!(error instanceof NoAnswer) || tries === most || !isWanted()) throw error;
      await pause(AGAIN_MS * tries);
      if (!isWanted()) throw error;
    }
  }
}
