import { useEffect, useState } from 'react';
import { loadSession, type Session } from '#/sessionStore';

/** Who is signed in, for pages that work with a server; null without anybody. */
export function useSession(): Session | null {
  const [session, setSession] = useState<Session | null>(null);
  useEffect(() => {
    let wanted = true;
    void loadSession().then((stored) => wanted && setSession(stored));
    return () => {
      wanted = false;
    };
  }, []);
  return session;
}
