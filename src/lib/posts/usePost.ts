import { useEffect, useState } from 'react';
import { askedNow } from '../asked';
import { loadSurely } from '../serverBack';
import { type MarkedPost, notePosts } from './marks';
import { onPostDeleted } from './postEvents';

/**
 * A post on a page of its own: what is known of it until the server has answered, and nothing once it is deleted.
 * `load` is the same function at every drawing.
 */
export function usePost<Post extends MarkedPost>(
  load: (token: string, id: string) => Promise<Post>,
  token: string,
  id: string,
  known: Post | null = null,
): { post: Post | null; failed: boolean } {
  const [post, setPost] = useState(known);
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    let shown = true;
    const stopLoading = loadSurely(async () => {
      const asked = askedNow();
      try {
        const loaded = await load(token, id);
        if (!shown) return;
        notePosts([loaded], asked);
        setPost(loaded);
        setFailed(false);
      } catch (error) {
        if (shown) setFailed(true);
        throw error;
      }
    });
    const stop = onPostDeleted((gone) => {
      if (gone !== id) return;
      shown = false;
      stopLoading();
      setPost(null);
      setFailed(true);
    });
    return () => {
      shown = false;
      stop();
      stopLoading();
    };
  }, [load, token, id]);
  return { post, failed };
}
