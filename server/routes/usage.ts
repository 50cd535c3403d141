import type { Family } from '../core';

export const usage: Family = {
  routes() {},
};
