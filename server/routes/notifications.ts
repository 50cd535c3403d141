import type { Family } from '../core';

export const notifications: Family = {
  routes() {},
};
