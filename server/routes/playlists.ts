import type { Family } from '../core';

export const playlists: Family = {
  routes() {},
};
