import type { Family } from '../core';

export const push: Family = {
  routes() {},
};
