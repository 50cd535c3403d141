import type { DeletionMethod } from '#/contract/account';

const PREFERRED = ['totp', 'email', 'sms'] as const;

/** Whatever order the server names them in. */
export function firstMethod(offered: readonly DeletionMethod[]): DeletionMethod {
  return PREFERRED.find((method) => offered.includes(method)) ?? 'password';
}

/** The next one in the offered order, after the last the first. */
export function methodAfter(chosen: DeletionMethod, offered: readonly DeletionMethod[]): DeletionMethod {
  return offered[(offered.indexOf(chosen) + 1) % offered.length] ?? 'password';
}
