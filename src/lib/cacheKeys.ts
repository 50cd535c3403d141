/** Copies of what the server has, in the plain store. They give way when something that counts finds it full. */
export const CACHE_KEYS = { snaps: 'tv.snap.v1', threads: 'tv.threadCache.v1' } as const;
