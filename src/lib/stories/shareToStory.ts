import type { StoryShareCard } from '#/contract/overlays';

type Handler = (card: StoryShareCard) => void;

let handler: Handler | null = null;

/** The shell's: it opens the story creator. */
export function setShareToStoryHandler(next: Handler | null): void {
  handler = next;
}

export const startShareToStory: Handler = (card) => handler?.(card);
