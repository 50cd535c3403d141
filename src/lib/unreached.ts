/** Stands for a list that couldn't be loaded. It is empty, but nobody may say that there is nothing. */
export const UNREACHED: never[] = [];
