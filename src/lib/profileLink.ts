import { profileAddress } from '#/config';

export function profileShareText(username: string): string {
  return `Check out @${username} on Kivo\n${profileAddress(username)}`;
}
