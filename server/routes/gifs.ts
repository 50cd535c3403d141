import type { Family } from '../core';

export const gifs: Family = {
  routes() {},
};
