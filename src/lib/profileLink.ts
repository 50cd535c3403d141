import { WEB_HOST } from '#/config';

/** Where everybody can read a profile. */
export function profileLink(username: string): string {
  return `${WEB_HOST}/@${username}`;
}

export function profileShareText(username: string): string {
  return `Check out @${username} on Kivo\n${profileLink(username)}`;
}
