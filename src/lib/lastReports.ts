import { createBus } from './store';

/** The user logs out: what they have seen and not yet reported goes out while their session still counts. */
export const lastReports = createBus();
