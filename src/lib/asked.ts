let latest = 0;

/**
 * Marks the moment right before people or posts are asked for. The reply tells how things stood then: what somebody
 * pressed or the server announced since is newer, whenever the reply arrives.
 */
export function askedNow(): number {
  latest += 1;
  return latest;
}
