import { useEffect, useState } from 'react';
import { DEFAULT_SERVER_URL, loadServerUrl, SERVER_URL, setServerUrl, USER_NAMES_SERVER } from '#/config';
import { keepsAccounts } from '#/sessionStore';

export interface ServerChoice {
  /** null until one has been chosen. */
  chosen: string | null;
  choose: (address: string) => Promise<void>;
}

/**
 * The server's address, and the choice of another one where that is up to the user. There is none while the phone
 * keeps an account: its token is for the server that gave it.
 */
export function useServer(): { serverUrl: string; choice: ServerChoice | null } {
  const [serverUrl, setUrl] = useState(SERVER_URL);
  const [isFree, setFree] = useState(false);
  useEffect(() => {
    void loadServerUrl().then(setUrl);
    if (USER_NAMES_SERVER) void keepsAccounts().then((keeps) => setFree(!keeps));
  }, []);
  const choice = {
    chosen: serverUrl === DEFAULT_SERVER_URL ? null : serverUrl,
    choose: async (address: string) => setUrl(await setServerUrl(address)),
  };
  return { serverUrl, choice: isFree ? choice : null };
}
