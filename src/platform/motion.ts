/** For `useNativeDriver`: animations that can, run outside the logic thread. */
export const NATIVE = true;
