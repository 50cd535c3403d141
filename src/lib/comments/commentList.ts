import type { PostComment } from '#/contract/comments';
import { accountInForce } from '../accountInForce';
import { newClientId } from '../clientId';
import { errorText } from '../errorText';
import { NoAnswer } from '../insist';
import { sendLastWish } from '../lastWish';
import { onNewLook } from '../newLooks';
import { pause } from '../pause';
import { newSending, type Sending } from '../posting/publication';
import { createBus, createStore, type Bus, type Store } from '../store';
import { announce } from '../toastBus';
import type { CommentCalls } from './adapters';
import { without, type CommentItem } from './threads';

/** What all tries of a comment share. Kept with the words of one that failed, as it may have arrived. */
export interface SentComment {
  key: string;
  publication: Sending;
}

interface CommentDraft {
  text: string;
  parentId: string | null;
  /** Uploads the voice note, if there is one. */
  voice: { seconds: number; upload: () => Promise<string> } | null;
  /** An earlier try that failed … */
  before?: SentComment | null;
  /** … and said something else: if it has arrived all the same, this one takes its place. */
  isChanged?: boolean;
}

export interface Standing {
  /** "refused": the server won't show them, and says why. */
  phase: 'loading' | 'loaded' | 'unreached' | 'refused';
  reason: string;
}

/** The comments of one post for one account. Posting and liking show at once. */
export interface CommentList {
  readonly items: Store<CommentItem[]>;
  /** Once the comments are loaded, it says so whatever becomes of later loads. */
  readonly standing: Store<Standing>;
  /** Whether the server has answered, be it with a refusal: another try would bring the same. */
  load: () => Promise<boolean>;
  /** Loads, and tries again until the server has answered or the returned function is called. */
  open: () => () => void;
  /**
   * The row is there when it returns; the promise fails when the server doesn't take it, and the row is gone. By then
   * the list has been loaded again, if what went wrong may show there.
   */
  post: (draft: CommentDraft, me: string) => { comment: SentComment; sent: Promise<void> };
  /** The author doesn't want a failed comment any more. If it is in the list after all, they can delete it there. */
  giveUp: (comment: SentComment) => void;
  toggleLike: (item: CommentItem) => void;
  remove: (item: CommentItem) => Promise<void>;
  /** How many there are, after one was posted or deleted. */
  onCount: Bus<[count: number]>['on'];
  /** Lays news about one comment over it. */
  merge: (id: string, news: Partial<PostComment>) => void;
}

const AGAIN_MS = 4000;
/** What the calls say of a server that is too busy or has a fault. Its refusals have sentences of their own. */
const IN_TROUBLE = /^(Please try again|Something went wrong)/;
/** The author of a comment waits no longer than this to learn whether it is there. */
const LOOK_MS = 3000;

export function createCommentList(token: string, postId: string, api: CommentCalls): CommentList {
  const items = createStore<CommentItem[]>([]);
  const standing = createStore<Standing>({ phase: 'loading', reason: '' });
  const counted = createBus<[count: number]>();
  let asked = 0;
  let answered = 0;
  /** Which load had begun last when a comment was confirmed, liked or deleted here. */
  const since = new Map<string, number>();
  const liked = new Map<string, number>();
  const gone = new Map<string, number>();
  /** Comments whose like is on its way. */
  const liking = new Set<string>();
  /** Keys of what was taken back, which the server may not know yet. */
  const withdrawn = new Set<string>();

  const isLoaded = () => standing.get().phase === 'loaded';
  const change = items.set;
  const update = (id: string, news: Partial<CommentItem>) =>
    change((held) => held.map((item) => (item.id === id ? { ...item, ...news } : item)));

  const find = (id: string) => items.get().find((item) => item.id === id);
  const showLike = (id: string, on: boolean) => {
    const likes = (find(id)?.likes ?? 0) + (on ? 1 : -1);
    update(id, { liked: on, likes: Math.max(0, likes) });
  };

  async function sendLike(id: string, before: boolean): Promise<void> {
    liking.add(id);
    await sendLastWish({
      before,
      wanted: () => find(id)?.liked,
      send: async (on) => api.like?.(token, id, on),
      refused: (stands) => showLike(id, stands),
    });
    liking.delete(id);
    liked.set(id, asked);
  }

  const inList = (key: string) =>
    items.get().find(({ client_id, _key }) => client_id === key || _key === key);

  function withdraw({ key, publication }: SentComment): void {
    publication.giveUp();
    withdrawn.add(key);
    const there = inList(key);
    if (there) forget(there.id);
  }

  function forget(id: string): void {
    gone.set(id, asked + 1);
    change((held) => without(held, id));
  }

  const list: CommentList = {
    items,
    standing,
    merge: update,
    onCount: counted.on,

    open() {
      let isOpen = true;
      let timer: ReturnType<typeof setTimeout>;
      const ask = async () => {
        if (!(await list.load()) && isOpen) timer = setTimeout(() => void ask(), AGAIN_MS);
      };
      void ask();
      const stopLooks = onNewLook((author) => {
        const isTheirs = (item: CommentItem) => item.author.user_id === author.user_id;
        if (items.get().some(isTheirs))
          change((held) => held.map((item) => (isTheirs(item) ? { ...item, author } : item)));
      });
      return () => {
        isOpen = false;
        stopLooks();
        clearTimeout(timer);
        // The next opening shows it in its place.
        change((held) => held.map((item) => (item._fly ? { ...item, _fly: false } : item)));
      };
    },

    async load() {
      const mine = ++asked;
      let failure: unknown;
      const reply = await api.list(token, postId).catch((error: unknown) => {
        failure = error;
        return null;
      });
      if (mine < answered) return true;
      answered = mine;
      if (!reply) {
        const isRefused = !(failure instanceof NoAnswer || IN_TROUBLE.test(errorText(failure)));
        const phase = isRefused ? 'refused' : 'unreached';
        if (!isLoaded()) standing.set({ phase, reason: errorText(failure) });
        return isRefused;
      }
      standing.set({ phase: 'loaded', reason: '' });
      let comments: readonly CommentItem[] = reply.comments ?? [];
      for (const [id, at] of gone) if (at >= mine) comments = without(comments, id);
      for (const { id, client_id } of comments)
        if (withdrawn.has(client_id ?? '')) comments = without(comments, id);
      change((held) => {
        const byId = new Map(held.map((item) => [item.id, item]));
        const listed = comments.map((comment): CommentItem => {
          // The list may know of a comment before its own request has answered: then it is still called by its key.
          const known = byId.get(comment.id) ?? byId.get(comment.client_id ?? '');
          if (!known) return comment;
          const isLikeNewer = liking.has(known.id) || (liked.get(known.id) ?? 0) >= mine;
          return {
            ...comment,
            ...(isLikeNewer && { liked: known.liked, likes: known.likes }),
            // A row that was written here keeps its key, or it would be built anew.
            ...(known._key && { _key: known._key, _fly: known._fly }),
          };
        });
        const there = new Set(listed.flatMap(({ id, _key }) => [id, _key]));
        const kept = held.filter(
          ({ id, _key, _pending }) =>
            _key && !there.has(id) && !there.has(_key) && (_pending || (since.get(id) ?? 0) >= mine),
        );
        return [...listed, ...kept];
      });
      return true;
    },

    giveUp(comment) {
      if (!inList(comment.key)) withdraw(comment);
    },

    post({ text, parentId, voice, before, isChanged = false }, me) {
      if (before && isChanged) withdraw(before);
      const own = before && !isChanged ? before : newComment();
      const { key, publication } = own;
      // The earlier try had arrived.
      if (inList(key)) return { comment: own, sent: Promise.resolve() };
      const row: CommentItem = {
        id: key,
        _key: key,
        _pending: true,
        _fly: true,
        _voicePending: voice !== null,
        text,
        parent_id: parentId,
        created_at: Date.now() / 1000,
        author: {
          user_id: accountInForce.get() ?? '',
          username: me || 'you',
          name: me || 'you',
        } as PostComment['author'],
        likes: 0,
        liked: false,
        mine: true,
        can_delete: false,
        duration_s: voice?.seconds ?? 0,
      };
      change((held) => [...held, row]);
      const send = async () => {
        try {
          const audio_ref = voice ? await voice.upload() : null;
          const duration_s = voice?.seconds ?? 0;
          const comment = await publication.publish((client_id) =>
            api.add(token, postId, text, parentId, { audio_ref, duration_s, client_id }),
          );
          since.set(comment.id, asked);
          change((held) => {
            const others = held.filter(({ id, _key }) => id !== comment.id || _key === key);
            const confirmed = { ...comment, _key: key, _fly: true };
            const isThere = others.some((item) => item._key === key);
            return isThere
              ? others.map((item) => (item._key === key ? confirmed : item))
              : [...others, confirmed];
          });
        } catch (error) {
          // If a list has brought the comment, only the answer was lost.
          const isThere = () => items.get().some(({ _key, _pending }) => _key === key && !_pending);
          const mayShow = error instanceof NoAnswer || own === before || parentId !== null;
          if (!isThere() && mayShow) await Promise.race([list.load(), pause(LOOK_MS)]);
          if (!isThere()) {
            change((held) => held.filter(({ _key }) => _key !== key));
            throw error;
          }
        }
        announce('Comment posted');
        if (isLoaded()) counted.emit(items.get().filter(({ _pending }) => !_pending).length);
      };
      return { comment: own, sent: send() };
    },

    toggleLike({ id, _pending }) {
      const held = find(id);
      if (!held || _pending) return;
      showLike(id, !held.liked);
      if (!liking.has(id)) void sendLike(id, held.liked);
    },

    async remove({ id }) {
      await api.remove(token, id);
      forget(id);
      if (isLoaded()) counted.emit(items.get().length);
    },
  };
  return list;
}

/** What an earlier run of the app has sent without learning what became of it. */
export const sentEarlier = (key: string): SentComment => ({ key, publication: newSending(key, true) });

function newComment(): SentComment {
  const key = `tmp_${newClientId()}`;
  return { key, publication: newSending(key) };
}
