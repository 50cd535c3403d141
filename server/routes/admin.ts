import type { Family } from '../core';

export const admin: Family = {
  routes() {},
};
