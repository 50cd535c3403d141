/** Browsers know no such family and would fall back on one with serifs. */
export const MEDIUM_SANS: string = 'system-ui, sans-serif';
