import { useEffect, useState } from 'react';
import { AuthClient } from './authClient';
import { loadServerUrl, SERVER_URL } from './config';
import { AuthNavigator } from './screens/auth/AuthNavigator';
import { Shell } from './screens/shell/Shell';
import { enterSession } from './session/enter';
import { clearSession, loadSession, removeAccount, saveSession, type Session } from './sessionStore';

export function Root() {
  const [session, setSession] = useState<Session | null>(null);
  const [booting, setBooting] = useState(true);

  useEffect(() => {
    void (async () => {
      await loadServerUrl();
      putInForce(await loadSession());
      setBooting(false);
    })();
  }, []);

  function putInForce(next: Session | null) {
    enterSession(next);
    setSession(next);
  }
  async function enter(next: Session) {
    await saveSession(next);
    putInForce(next);
  }
  async function leave(left: Session) {
    await new AuthClient(SERVER_URL).logout(left.token).catch(() => undefined);
    await removeAccount(left.user.user_id);
    await clearSession();
    putInForce(null);
  }

  if (booting) return null;
  if (!session) return <AuthNavigator onSession={enter} />;
  return <Shell session={session} onLogout={() => leave(session)} />;
}
