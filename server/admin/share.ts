/** So many of each sender's newest stand in the list's own order; the rest come after everybody else's. */
const SHARE = 50;
/** In bytes: or as many as are no longer than this. */
const SHARE_LENGTH = 100_000;

/** For ORDER BY: a sender of thousands can't push what others sent out of the list, nor one of long texts. */
export function beyondShare(sender: string, time: string, length = '0'): string {
  const theirs = `OVER (PARTITION BY ${sender} ORDER BY ${time} DESC)`;
  return `(row_number() ${theirs} > ${SHARE} OR total(${length}) ${theirs} > ${SHARE_LENGTH})`;
}
