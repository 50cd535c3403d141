import { useEffect, useState } from 'react';

const TYPING_PAUSE_MS = 300;
const NEXT_TRY_MS = 3000;

interface Server {
  usernameAvailable(name: string): Promise<boolean | null>;
}

/** Whether a username is free: undefined until that is known, null when the server could not be asked. */
export function useFreeName(server: Server, name: string, isAsked: boolean): boolean | null | undefined {
  const [check, setCheck] = useState<{ name: string; free: boolean | null } | null>(null);

  useEffect(() => {
    if (!isAsked) return undefined;
    let wanted = true;
    const ask = async () => {
      const free = await server.usernameAvailable(name);
      if (!wanted) return;
      setCheck({ name, free });
      // Asks again by itself: nobody would think of editing the name once the connection is back.
      if (free === null) timer = setTimeout(ask, NEXT_TRY_MS);
    };
    let timer = setTimeout(ask, TYPING_PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
      // Coming back to the field asks again: the name may be gone by then.
      setCheck(null);
    };
  }, [server, name, isAsked]);

  return check?.name === name ? check.free : undefined;
}
