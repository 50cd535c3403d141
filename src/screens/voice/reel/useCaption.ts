/*
 * Shows the post's own caption if there is one, else asks the server every five seconds until
 * words arrive or the tries run out. A failed request uses up a try like an empty answer.
 */
import { useEffect, useState } from 'react';
import { type PostView, toPostView } from '#/api/postView';
import { social } from '#/social';

type Caption = Pick<
  PostView,
  | 'autoCaption'
  | 'autoCaptionLang'
  | 'autoCaptionWords'
  | 'autoCaptionTranslated'
  | 'autoCaptionTranslatedWords'
>;

const ASK_MS = 5_000;
const TRIES = 24;

/** What is said in a post. The server may still be working it out for one that the user has just shared. */
export function useCaption(post: PostView, token: string): Caption {
  const [found, setFound] = useState<Caption | null>(null);
  const { id, mediaId } = post;
  const waits = post.mine && !!mediaId && !post.autoCaption && !!token;

  useEffect(() => {
    if (!waits) return;
    let left = TRIES;
    let timer = setTimeout(ask, ASK_MS);
    let gone = false;
    async function ask() {
      left -= 1;
      const answer = await social.postGet(token, id).then(toPostView, () => null);
      // Clearing the timer can't call back a request already under way, so its late answer is
      // dropped here.
      if (gone) return;
      if (answer?.autoCaption) setFound(answer);
      else if (left > 0) timer = setTimeout(ask, ASK_MS);
    }
    return () => {
      gone = true;
      clearTimeout(timer);
    };
  }, [waits, token, id, mediaId]);
  return post.autoCaption ? post : (found ?? post);
}
