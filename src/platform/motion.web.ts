export const NATIVE = false;
