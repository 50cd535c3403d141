import type { UserSummary } from '#/contract/user';
import { createBus } from './store';

const told = createBus<[person: UserSummary]>();

/** Somebody has another name, picture or ring: whatever shows them takes it over. */
export const onNewLook = told.on;
export const tellNewLook = told.emit;
