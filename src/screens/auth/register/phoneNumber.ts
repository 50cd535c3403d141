const MOST = 14;

/** What fits the field of a mobile number. One that is longer gives up its blanks and dashes, not its last digits. */
export function fitNumber(text: string): string {
  const fitting = text.length > MOST ? text.replace(/[^\d+]/g, '') : text;
  return fitting.slice(0, MOST);
}
