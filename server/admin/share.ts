/** So many of each sender's newest stand in the list's own order; the rest come after everybody else's. */
const SHARE = 50;

/** For ORDER BY: a sender of thousands can't push what others sent out of the list. */
export const beyondShare = (sender: string, time: string) =>
  `row_number() OVER (PARTITION BY ${sender} ORDER BY ${time} DESC) > ${SHARE}`;
