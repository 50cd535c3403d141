import { useEffect, useState } from 'react';
import { DEFAULT_SERVER_URL, loadServerUrl, SERVER_URL, setServerUrl, USER_NAMES_SERVER } from '#/config';
import { useStore } from '#/lib/store';
import { leaveServer } from '#/session/accounts';
import { accountsState } from '#/session/state';

export interface ServerChoice {
  /** null until one has been chosen. */
  chosen: string | null;
  /** Choosing another server logs out the accounts that are still on the phone. */
  logsOut?: boolean;
  choose: (address: string) => Promise<void>;
}

/** The server's address, and the choice of another one where that is up to the user. */
export function useServer(): { serverUrl: string; choice: ServerChoice | null } {
  const [serverUrl, setUrl] = useState(SERVER_URL);
  const { accounts } = useStore(accountsState);
  useEffect(() => void loadServerUrl().then(setUrl), []);
  const choice = {
    chosen: serverUrl === DEFAULT_SERVER_URL ? null : serverUrl,
    logsOut: (accounts ?? []).length > 0,
    choose: async (address: string) => {
      if (address !== SERVER_URL) await leaveServer();
      setUrl(await setServerUrl(address));
    },
  };
  return { serverUrl, choice: USER_NAMES_SERVER ? choice : null };
}
