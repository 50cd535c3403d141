import type { AuthClient } from '#/authClient';
import type { FieldProps } from '#/components/form';
import { useFreeName } from '#/lib/useFreeName';

const MIN_LENGTH = 3;
const MAX_LENGTH = 30;

/** Whether a username is free, asked while its field is on show. */
export function useUsernameCheck(client: AuthClient, username: string, shown: boolean) {
  const name = username.trim().toLowerCase();
  const isAsked = shown && name.length >= MIN_LENGTH && name.length <= MAX_LENGTH;
  const known = useFreeName(client, name, isAsked);
  return { isFree: known === true, hint: hintOf(name, known) };
}

function hintOf(name: string, free: boolean | null | undefined): Pick<FieldProps, 'hint' | 'hintKind'> {
  if (name === '' || free === null) return {};
  if (name.length < MIN_LENGTH) return { hint: 'At least 3 characters.', hintKind: 'bad' };
  if (name.length > MAX_LENGTH) return { hint: 'At most 30 characters.', hintKind: 'bad' };
  if (free === undefined) return { hint: 'checking…', hintKind: 'dim' };
  return free
    ? { hint: `@${name} is available`, hintKind: 'ok' }
    : { hint: `@${name} is taken.`, hintKind: 'bad' };
}
