import type { Family } from '../core';

export const groups: Family = {
  routes() {},
};
