import type { PostComment } from '#/contract/comments';
import { newClientId } from '../clientId';
import { createBus, createStore, type Bus, type Store } from '../store';
import type { CommentsApi } from './adapters';
import { without, type CommentItem } from './threads';

export interface CommentDraft {
  text: string;
  parentId: string | null;
  /** Uploads the voice note, if there is one. */
  voice: { seconds: number; upload: () => Promise<string> } | null;
  /** Of an earlier try with the very same words. */
  key?: string;
}

/** The comments of one post for one account. Posting and liking show at once. */
export interface CommentList {
  /** null until the first load has answered. */
  readonly items: Store<CommentItem[] | null>;
  load: () => Promise<void>;
  /** The row is there when it returns; the promise fails when the server doesn't take it, and the row is gone. */
  post: (draft: CommentDraft, me: string) => { key: string; sent: Promise<void> };
  toggleLike: (item: CommentItem) => void;
  remove: (item: CommentItem) => Promise<void>;
  /** How many there are, after one was posted or deleted. */
  onCount: Bus<[count: number]>['on'];
  /** Lays news about one comment over it. */
  merge: (id: string, news: Partial<PostComment>) => void;
}

export function createCommentList(token: string, postId: string, api: CommentsApi): CommentList {
  const items = createStore<CommentItem[] | null>(null);
  const counted = createBus<[count: number]>();
  let asked = 0;
  let answered = 0;
  let isLoaded = false;
  /** Which load had begun last when a comment was confirmed or deleted here. */
  const since = new Map<string, number>();
  const gone = new Map<string, number>();

  const change = (next: (held: CommentItem[]) => CommentItem[]) => items.set((held) => next(held ?? []));
  const update = (id: string, news: Partial<CommentItem>) =>
    change((held) => held.map((item) => (item.id === id ? { ...item, ...news } : item)));

  return {
    items,
    merge: update,
    onCount: counted.on,
    async load() {
      const mine = ++asked;
      const reply = await api.list(token, postId).catch(() => null);
      if (mine < answered) return;
      answered = mine;
      if (!reply) return items.set((held) => held ?? []);
      isLoaded = true;
      const comments = (reply.comments ?? []).filter(({ id }) => (gone.get(id) ?? 0) < mine);
      const ids = new Set(comments.map(({ id }) => id));
      change((held) => {
        const own = new Map(held.filter(({ _key }) => _key).map((item) => [item.id, item]));
        const kept = held.filter(
          ({ id, _key, _pending }) => _key && !ids.has(id) && (_pending || (since.get(id) ?? 0) >= mine),
        );
        // A row that was written here keeps its key, or it would be built anew.
        const listed = comments.map((comment) => {
          const mine = own.get(comment.id);
          return mine ? { ...comment, _key: mine._key, _fly: mine._fly } : comment;
        });
        return [...listed, ...kept];
      });
    },

    post({ text, parentId, voice, key = `tmp_${newClientId()}` }, me) {
      const row: CommentItem = {
        id: key,
        _key: key,
        _pending: true,
        _fly: true,
        _voicePending: voice !== null,
        text,
        parent_id: parentId,
        created_at: Date.now() / 1000,
        author: { user_id: 'me', username: me || 'you', name: me || 'you' } as PostComment['author'],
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
          const extras = { audio_ref, duration_s: voice?.seconds ?? 0, client_id: key };
          const comment = await api.add(token, postId, text, parentId, extras);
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
          change((held) => held.filter(({ _key }) => _key !== key));
          throw error;
        }
        if (isLoaded) counted.emit((items.get() ?? []).filter(({ _pending }) => !_pending).length);
      };
      return { key, sent: send() };
    },

    toggleLike({ id, liked, likes, _pending }) {
      if (_pending) return;
      update(id, { liked: !liked, likes: Math.max(0, likes + (liked ? -1 : 1)) });
      api.like(token, id, !liked).catch(() => update(id, { liked, likes }));
    },

    async remove({ id }) {
      await api.remove(token, id);
      gone.set(id, asked + 1);
      change((held) => without(held, id));
      if (isLoaded) counted.emit(items.get()?.length ?? 0);
    },
  };
}
