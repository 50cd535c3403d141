import { useEffect, useState } from 'react';
import { NoAnswer } from '../insist';
import { onNewLook } from '../newLooks';
import { loadSurely } from '../serverBack';
import { withNewLook } from './authors';
import { askPosts, type MarkedPost } from './marks';
import { onPostDeleted } from './postEvents';

/**
 * A post on a page of its own: what is known of it until the server has answered, and nothing once it is deleted.
 * One that is "unreached" comes once the server is back.
 * `load` is the same function at every drawing.
 */
export function usePost<Post extends MarkedPost>(
  load: (token: string, id: string) => Promise<Post>,
  token: string,
  id: string,
  known: Post | null = null,
): { post: Post | null; missing: 'gone' | 'unreached' | null } {
  const [post, setPost] = useState(known);
  const [missing, setMissing] = useState<'gone' | 'unreached' | null>(null);
  useEffect(() => {
    const stopLoading = loadSurely(
      () => askPosts(async () => ({ posts: [await load(token, id)] })),
      ({ posts: [loaded = null] }) => {
        setPost(loaded);
        setMissing(null);
      },
      (failure) => setMissing(failure instanceof NoAnswer ? 'unreached' : 'gone'),
    );
    const stop = onPostDeleted((gone) => {
      if (gone !== id) return;
      stopLoading();
      setPost(null);
      setMissing('gone');
    });
    const stopLooks = onNewLook((person) => setPost((held) => held && withNewLook(held, person)));
    return () => {
      stop();
      stopLooks();
      stopLoading();
    };
  }, [load, token, id]);
  return { post, missing };
}
