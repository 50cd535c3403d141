import type { Family } from '../core';

export const support: Family = {
  routes() {},
};
