/** When a session began, in the phone's own words; "" when that isn't known. */
export function signedInText(created: number | undefined, now = new Date()): string {
  if (!created) return '';
  const began = new Date(created * 1000);
  const time = began.toLocaleTimeString(undefined, { hour: 'numeric', minute: '2-digit' });
  const isToday = began.toDateString() === now.toDateString();
  const day = isToday ? 'Today' : began.toLocaleDateString(undefined, { month: 'short', day: 'numeric' });
  return `${day} · ${time}`;
}
