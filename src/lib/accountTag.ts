/** Keeps apart what several accounts of this phone have cached: the end of the session token. */
export function accountTag(token: string | null | undefined): string {
  return (token ?? '').slice(-12);
}
