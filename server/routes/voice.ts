import type { Family } from '../core';

export const voice: Family = {
  routes() {},
};
