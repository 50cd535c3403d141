import type { Family } from '../core';
import { MOMENT_STEPS } from '../moments/schema';

export const moments: Family = {
  steps: MOMENT_STEPS,
  routes() {},
};
