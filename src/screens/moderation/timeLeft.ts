/** What is left of a time-out, the finer the nearer its end. `until` in Unix seconds, `now` in ms. */
export function timeLeft(until: number, now = Date.now()): string {
  const left = Math.max(0, Math.round(until - now / 1000));
  const days = Math.floor(left / 86_400);
  const hours = Math.floor((left % 86_400) / 3600);
  const minutes = Math.floor((left % 3600) / 60);
  if (days > 0) return `${days} day${days > 1 ? 's' : ''}${hours ? ` ${hours} h` : ''}`;
  if (hours > 0) return `${hours} h ${minutes} min`;
  return minutes > 0 ? `${minutes} min ${left % 60} sec` : `${left} sec`;
}
