import type { Family } from '../core';

export const analytics: Family = {
  routes() {},
};
