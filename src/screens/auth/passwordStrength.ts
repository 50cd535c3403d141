export interface PasswordStrength {
  /** 0 to 4. */
  score: number;
  label: string;
}

const LABELS = ['Too weak', 'Weak', 'Fair', 'Good', 'Strong'];

/** Among the most used passwords everywhere. */
const COMMON = [
  ...['password', 'passw0rd', 'iloveyou', 'welcome', 'monkey', 'dragon', 'sunshine', 'princess', 'football'],
  ...['baseball', 'letmein', 'shadow', 'master', 'superman', 'charlie'],
  ...['qwerty', 'qwertyuiop', 'asdfgh', 'zxcvbnm', '1qaz2wsx'],
  ...['123456', '1234567', '12345678', '123456789', '1234567890', '654321', '111111', '123123', '000000'],
  ...['aaaaaa', 'abc123', 'admin123', 'qwerty123'],
];

const RUN = 4;
const SEQUENCES = ['abcdefghijklmnopqrstuvwxyz', '01234567890', 'qwertyuiop', 'asdfghjkl', 'zxcvbnm'];
const RUNS = SEQUENCES.flatMap((sequence) => [sequence, [...sequence].reverse().join('')]).flatMap(
  (sequence) =>
    Array.from({ length: sequence.length - RUN + 1 }, (_, start) => sequence.slice(start, start + RUN)),
);

/** Advice only: nothing is refused for its strength. */
export function passwordStrength(password: string): PasswordStrength {
  if (password === '') return { score: 0, label: '' };
  const lower = password.toLowerCase();
  const { length } = password;
  const classes = [/[a-z]/, /[A-Z]/, /\d/, /[^a-zA-Z\d]/].filter((kind) => kind.test(password)).length;

  let score = [length >= 8, length >= 12, length >= 16, classes >= 2, classes >= 3].filter(Boolean).length;
  if (COMMON.some((common) => lower.includes(common))) score -= 3;
  if (/^(.)\1+$/su.test(password)) score -= 3;
  if (/^\d+$/.test(password)) score -= 1;
  if (/(.)\1\1/su.test(password)) score -= 1;
  if (RUNS.some((run) => lower.includes(run))) score -= 1;
  if (length < 8) score = Math.min(score, 1);
  score = Math.min(4, Math.max(0, score));
  return { score, label: LABELS[score] ?? '' };
}
