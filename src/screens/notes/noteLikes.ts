import type { UserNote } from '#/contract/notes';
import { accountTag } from '#/lib/accountTag';
import { createStore, type Readable } from '#/lib/store';
import { social } from '#/social';

export type LikableNote = Partial<Omit<UserNote, 'author'>> & {
  author: Pick<UserNote['author'], 'user_id' | 'username'>;
};

interface Change {
  on: boolean;
}

/** What was liked and unliked on this phone; it counts before what the lists say. */
export interface NoteLikes {
  readonly changes: Readable<ReadonlyMap<string, Change>>;
  isLiked(note: LikableNote): boolean;
  /** Shows the like at once. When the server doesn't get it, the lists decide again. */
  set(note: LikableNote, on: boolean): Promise<void>;
}

const kept = new Map<string, NoteLikes>();

/** The likes of one account; they outlast the page that shows them. */
export function noteLikes(token: string): NoteLikes {
  const tag = accountTag(token);
  const likes = kept.get(tag) ?? createNoteLikes(token);
  kept.set(tag, likes);
  return likes;
}

function createNoteLikes(token: string): NoteLikes {
  const changes = createStore<ReadonlyMap<string, Change>>(new Map());
  /** The last request for each note: a like and its taking back arrive in order. */
  const sending = new Map<string, Promise<void>>();

  return {
    changes,
    isLiked: (note) => changes.get().get(keyOf(note))?.on ?? note.liked === true,
    set(note, on) {
      const key = keyOf(note);
      const change = { on };
      changes.set((now) => new Map(now).set(key, change));
      const send = async () => {
        await sending.get(key);
        try {
          await social.noteLike(token, note.author, on, note.id);
        } catch {
          if (changes.get().get(key) !== change) return;
          changes.set((now) => new Map([...now].filter(([other]) => other !== key)));
        }
      };
      const sent = send();
      sending.set(key, sent);
      return sent;
    },
  };
}

/** A person has one note at a time, and the next one is another note. */
function keyOf({ author, id, media_id, text }: LikableNote): string {
  return JSON.stringify([author.user_id, id || media_id || text]);
}
