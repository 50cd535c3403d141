import type { Family } from '../core';

export const highlights: Family = {
  routes() {},
};
