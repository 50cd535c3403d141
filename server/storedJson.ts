import { newId } from './ids';

/** Stands in an answer where a stored text goes in. */
const PLACE = newId();

let texts: string[] = [];

/**
 * For long values that an answer holds as they are stored: everybody would wait while they are read and written anew.
 * The server itself can read nothing in it.
 */
export function asStored<T>(json: string): T {
  const toJSON = () => {
    texts.push(json);
    return PLACE;
  };
  return { toJSON } as T;
}

export function writeAnswer(answer: unknown): string {
  texts = [];
  const parts = JSON.stringify(answer).split(`"${PLACE}"`);
  return parts.reduce((written, part, index) => written + texts[index - 1] + part);
}
