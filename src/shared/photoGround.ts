/** What shows through a profile photo with holes in it: light, as logos are mostly dark, whatever the theme. */
export const PHOTO_GROUND = '#efefef';
