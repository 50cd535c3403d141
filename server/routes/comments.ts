import type { Family } from '../core';

export const comments: Family = {
  routes() {},
};
