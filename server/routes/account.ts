import type { Family } from '../core';

export const account: Family = {
  routes() {},
};
