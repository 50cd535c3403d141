import { changeText, readText } from '../keepText';

/** A post of this phone, by the id that all its tries carry. */
export interface KeptPost {
  client_id: string;
  /** In ms. */
  at: number;
  /** The page, or run of the app, that is busy with it. */
  page?: string;
}

/** The app may be closed for days. */
const KEPT_MS = 7 * 86_400_000;

/** What a later run of the app has to know of an account's posts. */
function createKept(prefix: string) {
  // If the store fails, only this run knows of them.
  const change = (owner: string, next: (held: KeptPost[]) => KeptPost[]) =>
    changeText(prefix + owner, (text) => {
      const left = next(read(text));
      return left.length > 0 ? JSON.stringify(left) : null;
    }).catch(() => undefined);
  return {
    of: async (owner: string) => read(await readText(prefix + owner).catch(() => null)),
    add: (owner: string, post: KeptPost) => change(owner, (held) => [...held, post]),
    drop: (owner: string, isMeant: (post: KeptPost) => boolean) =>
      change(owner, (held) => held.filter((post) => !isMeant(post))),
  };
}

/** On their way: neither published nor given up. */
export const underWay = createKept('kivo.posting.');
/** Given up, and perhaps still public. */
export const givenUp = createKept('kivo.givenUp.v1.');

/** A clock that was set back makes them last longer, which does no harm. */
function read(text: string | null): KeptPost[] {
  const held = parse(text);
  // Older versions noted only that there was something.
  if (held === 1) return [{ client_id: '', at: Date.now() }];
  return Array.isArray(held) ? (held as (KeptPost | null)[]).filter(isKept) : [];
}

const isKept = (post: KeptPost | null): post is KeptPost =>
  typeof post?.client_id === 'string' && Date.now() - post.at < KEPT_MS;

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '[]');
  } catch {
    return [];
  }
}
