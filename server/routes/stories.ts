import type { Family } from '../core';

export const stories: Family = {
  routes() {},
};
