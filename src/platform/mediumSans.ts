/** The system's sans-serif face at a medium weight, as a family of its own. */
export const MEDIUM_SANS: string = 'sans-serif-medium';
