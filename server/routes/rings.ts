import type { Family } from '../core';

export const rings: Family = {
  routes() {},
};
