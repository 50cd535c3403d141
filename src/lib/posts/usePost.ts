import { useEffect, useState } from 'react';
import { askedNow } from '../asked';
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
    const asked = askedNow();
    load(token, id).then(
      (loaded) => {
        if (!shown) return;
        notePosts([loaded], asked);
        setPost(loaded);
      },
      () => shown && setFailed(true),
    );
    const stop = onPostDeleted((gone) => {
      if (gone !== id) return;
      shown = false;
      setPost(null);
      setFailed(true);
    });
    return () => {
      shown = false;
      stop();
    };
  }, [load, token, id]);
  return { post, failed };
}
