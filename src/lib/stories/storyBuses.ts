import { createBus } from '../store';

const highlights = createBus<[ownerId: string]>();
const newStory = createBus();
const storyActivity = createBus();
const storyClosed = createBus();

/** Somebody's highlights changed. */
export const onHighlightsEvent = highlights.on;
export const emitHighlightsEvent = highlights.emit;

/** A story was posted or is gone. */
export const onNewStoryEvent = newStory.on;
export const emitNewStoryEvent = newStory.emit;

/** Stories were seen, liked or commented on. */
export const onStoryActivityEvent = storyActivity.on;
export const emitStoryActivityEvent = storyActivity.emit;

/** The story viewer has faded away. */
export const onStoryClosed = storyClosed.on;
export const notifyStoryClosed = storyClosed.emit;
