let latest = 0;

/**
 * Taken right before people or posts are asked for. The answer tells how things stood then: what somebody pressed or
 * the server announced since is newer, whenever the answer arrives.
 */
export function askedNow(): number {
  latest += 1;
  return latest;
}
