import type { Family } from '../core';

export const calls: Family = {
  routes() {},
};
