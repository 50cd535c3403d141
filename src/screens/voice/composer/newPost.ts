import { written } from '#/shared/written';
import { addTag } from './hashtags';

export const MAX_CAPTION = 300;

export interface PostText {
  caption: string;
  tags: readonly string[];
  /** The word that is still being typed into the tag field. */
  draft: string;
}

export const NO_TEXT: PostText = { caption: '', tags: [], draft: '' };

export function hasText({ caption, tags, draft }: PostText): boolean {
  return written(caption) !== '' || tags.length > 0 || draft !== '';
}

/** What is still missing before the post can be shared; "" for nothing. */
export function missing({ take, text, recording }: { take: boolean; text: boolean; recording: boolean }) {
  if (take) return text ? '' : 'Add a caption or a hashtag';
  if (!text) return 'Record your voice and add a caption or hashtag';
  return recording ? 'Stop recording to continue' : 'Record your voice to share';
}

/** The texts as the server takes them. A word left in the tag field counts as a tag. */
export function textToSend({ caption, tags, draft }: PostText): { caption: string; topic: string } {
  return { caption: written(caption), topic: addTag(tags, draft).join(' ') };
}
