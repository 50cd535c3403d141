import type { Family } from '../core';

export const feeds: Family = {
  routes() {},
};
