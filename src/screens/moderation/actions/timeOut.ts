export const RESTRICT_PRESETS = [
  ['1 hour', 1],
  ['6 hours', 6],
  ['12 hours', 12],
  ['1 day', 24],
  ['3 days', 72],
  ['7 days', 168],
  ['30 days', 720],
] as const;

export const RESTRICT_UNITS = [
  ['Minutes', 1 / 60],
  ['Hours', 1],
  ['Days', 24],
] as const;

/** What the amount field keeps of what is typed. */
export const amountOf = (text: string) => text.replace(/[^0-9.]/g, '');

/** The hours of a time-out; 0 when the amount is no number. */
export function hoursOf(amount: string, unit: number, preset: number): number {
  if (!amount) return preset;
  const number = Number(amount);
  return Number.isFinite(number) ? number * unit : 0;
}
