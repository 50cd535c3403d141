const MIN_AGE = 13;
const MAX_AGE = 120;

export interface Birthday {
  day: string;
  month: string;
  year: string;
}

export function isFilledIn({ day, month, year }: Birthday): boolean {
  return day !== '' && month !== '' && year.length === 4;
}

/** In whole years today; null for a date that no calendar has. */
export function ageOf(birthday: Birthday, today = new Date()): number | null {
  const [year, month, day] = [birthday.year, birthday.month, birthday.day].map(Number) as [
    number,
    number,
    number,
  ];
  const date = new Date(year, month - 1, day);
  if (date.getFullYear() !== year || date.getMonth() !== month - 1 || date.getDate() !== day) return null;
  const thisYears = [today.getMonth() + 1, today.getDate()] as const;
  const isBefore = thisYears[0] < month || (thisYears[0] === month && thisYears[1] < day);
  return today.getFullYear() - year - (isBefore ? 1 : 0);
}

/** What is wrong with a date of birth; "" when nothing is. */
export function birthdayError(birthday: Birthday, today = new Date()): string {
  const age = ageOf(birthday, today);
  if (age === null) return "That's not a real date.";
  if (age < MIN_AGE) return 'You need to be at least 13 to use Kivo.';
  return age > MAX_AGE ? 'Check that date.' : '';
}
