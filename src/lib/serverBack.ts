import { createBus } from './store';

const back = createBus();

/** The server answers again after it couldn't be reached: whoever failed to ask it something may try again. */
export const onServerBack = back.on;
export const emitServerBack = back.emit;
