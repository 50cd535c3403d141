import { createStore } from '../store';

/** The room of the call between two people that is talked in; a group's call is silent meanwhile. */
export const privateCall = createStore<string | null>(null);
