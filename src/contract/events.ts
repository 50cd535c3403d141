/** What the long poll delivers, by type. */
export type PollEvent = { type: string };
