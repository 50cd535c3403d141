/** How long ago something was made: "now", "12m", "3h", "2d". `at` counts in Unix seconds, `now` in ms. */
export function ageText(at: number, now = Date.now()): string {
  const seconds = Math.max(0, Math.round(now / 1000 - at));
  if (seconds < 60) return 'now';
  if (seconds < 3_600) return `${Math.floor(seconds / 60)}m`;
  if (seconds < 86_400) return `${Math.floor(seconds / 3_600)}h`;
  return `${Math.floor(seconds / 86_400)}d`;
}
