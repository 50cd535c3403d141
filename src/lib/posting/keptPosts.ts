import { deleteDocument } from '#/platform/files';
import { isYounger } from '../isWithin';
import { changeText, readText } from '../keepText';

/** A recording with its words, as it is to be published. */
export interface VoiceDraft {
  uri: string;
  mimeType: string;
  seconds: number;
  caption: string;
  topic: string;
}

/** A post of this phone, by the id that all its tries carry. */
export interface KeptPost {
  client_id: string;
  /** In ms. */
  at: number;
  /** The page, or run of the app, that is busy with it. */
  page?: string;
  /** Its recording lies among the app's documents, so that its author can share it again. */
  voice?: VoiceDraft;
}

/** The app may be closed for days. What can be shared again waits for its author. */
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
    /** Answers whether the post was still there. */
    async keepVoice(owner: string, clientId: string, voice: VoiceDraft) {
      let isThere = false;
      await change(owner, (held) => {
        isThere = held.some(({ client_id }) => client_id === clientId);
        return held.map((post) => (post.client_id === clientId ? { ...post, voice } : post));
      });
      return isThere;
    },
    async drop(owner: string, isMeant: (post: KeptPost) => boolean) {
      let files: string[] = [];
      await change(owner, (held) => {
        const left = held.filter((post) => !isMeant(post));
        const needed = filesOf(left);
        files = filesOf(held).filter((file) => !needed.includes(file));
        return left;
      });
      await Promise.all(files.map((file) => deleteDocument(file).catch(() => undefined)));
    },
  };
}

/** On their way: neither published nor given up. */
export const underWay = createKept('kivo.posting.');
/** Given up, and perhaps still public. */
export const givenUp = createKept('kivo.givenUp.v1.');

const filesOf = (posts: readonly KeptPost[]) => posts.flatMap(({ voice }) => (voice ? [voice.uri] : []));

/** A clock that was set back makes them last longer, which does no harm. */
function read(text: string | null): KeptPost[] {
  const held = parse(text);
  // Older versions noted only that there was something.
  if (held === 1) return [{ client_id: '', at: Date.now() }];
  return Array.isArray(held) ? (held as (KeptPost | null)[]).filter(isKept) : [];
}

const isKept = (post: KeptPost | null): post is KeptPost =>
  typeof post?.client_id === 'string' && (Boolean(post.voice) || isYounger(KEPT_MS, post.at));

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '[]');
  } catch {
    return [];
  }
}
