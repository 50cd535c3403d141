/*
 * Passes polled story events on to the buses; postings and removals share one, so its listeners
 * can't tell them apart.
 */
import type { PollHandlers } from '../pollHandlers';
import { emitHighlightsEvent, emitNewStoryEvent, emitStoryActivityEvent } from './storyBuses';

export const storyEvents: PollHandlers = {
  highlights: ({ owner_id }) => emitHighlightsEvent(owner_id),
  story_activity: () => emitStoryActivityEvent(),
  story_new: () => emitNewStoryEvent(),
  story_removed: () => emitNewStoryEvent(),
};
