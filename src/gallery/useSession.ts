import { useEffect, useState } from 'react';
import { refreshMediaKey } from '#/media';
import { loadSession, type Session } from '#/sessionStore';

/** Who is signed in, for pages that work with a server; null without anybody. */
export function useSession(): Session | null {
  const [session, setSession] = useState<Session | null>(null);
  useEffect(() => {
    let wanted = true;
    void (async () => {
      const stored = await loadSession();
      if (stored) await refreshMediaKey(stored.token, stored.user.user_id);
      if (wanted) setSession(stored);
    })();
    return () => {
      wanted = false;
    };
  }, []);
  return session;
}
