/** 65.4 seconds read 1:05, an hour and a minute 61:00. */
export function clockText(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds || 0));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
