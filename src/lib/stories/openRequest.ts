import type { StoryGroup, StoryItem } from '#/contract/stories';
import type { StoryOriginRect } from './avatarTap';

/** What the story viewer is to show. */
export interface StoryOpenRequest {
  items: StoryItem[];
  author: StoryGroup['author'];
  mine: boolean;
  /** The avatar that the viewer grows from. */
  rect?: StoryOriginRect | null;
}
