import type { Family } from '../core';

export const reports: Family = {
  routes() {},
};
