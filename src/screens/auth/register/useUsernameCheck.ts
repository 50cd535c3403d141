import { useEffect, useState } from 'react';
import type { AuthClient } from '#/authClient';
import type { FieldProps } from '#/components/form';

const MIN_LENGTH = 3;
const MAX_LENGTH = 30;
const TYPING_PAUSE_MS = 400;
const NEXT_TRY_MS = 3000;

interface Check {
  name: string;
  /** null when the server could not be asked. */
  free: boolean | null;
}

/** Whether a username is free, asked while its field is on show. */
export function useUsernameCheck(client: AuthClient, username: string, shown: boolean) {
  const name = username.trim().toLowerCase();
  const [check, setCheck] = useState<Check | null>(null);

  useEffect(() => {
    if (!shown || name.length < MIN_LENGTH || name.length > MAX_LENGTH) return;
    let wanted = true;
    const ask = async () => {
      const free = await client.usernameAvailable(name);
      if (!wanted) return;
      setCheck({ name, free });
      // Asks again by itself: nobody would think of editing the name once the connection is back.
      if (free === null) timer = setTimeout(ask, NEXT_TRY_MS);
    };
    let timer = setTimeout(ask, TYPING_PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
      // Coming back to the step asks again: the name may be gone by then.
      setCheck(null);
    };
  }, [client, name, shown]);

  const known = check?.name === name ? check.free : undefined;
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
