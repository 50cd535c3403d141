import type { Family } from '../core';

export const people: Family = {
  routes() {},
};
