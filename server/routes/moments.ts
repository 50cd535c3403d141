import type { Family } from '../core';

export const moments: Family = {
  routes() {},
};
