import { createStore } from './store';

/** The id of the user whose app is on show; what goes on behind it may belong to another account of this phone. */
export const accountInForce = createStore<string | null>(null);

/** The newest session of that user: earlier ones may have ended. */
export const tokenInForce = createStore<string | null>(null);
