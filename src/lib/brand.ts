export const BRAND_A = '#ffb13d';
export const BRAND_B = '#ff5c7a';
/** Primary buttons, progress bars, switches, highlighted bubbles. */
export const BRAND_LINE = [BRAND_A, BRAND_B] as const;
/** Liked hearts, their sparks, story rings; evenly spaced stops. */
export const BRAND_RING = [BRAND_A, '#ff7a5c', BRAND_B, '#ff7a5c', BRAND_A] as const;

/** The word mark's font. */
export const LOGO_FONT = 'GrandHotel_400Regular';

/** The widest column of content. */
export const APP_MAX_WIDTH = 460;
/** The top bar, below the top inset. */
export const NAV_H = 52;
/** The tab bar, above the bottom inset. */
export const TAB_H = 58;

export const radius = { sm: 10, md: 12, lg: 18, pill: 999 } as const;
export const space = { xs: 4, sm: 8, md: 12, lg: 16, xl: 24 } as const;
