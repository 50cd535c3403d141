import { useEffect, useRef, useState } from 'react';
import type { UserSummary } from '#/contract/user';
import { loadSurely } from '#/lib/serverBack';
import { UNREACHED } from '#/lib/unreached';
import { hideKeyboard } from '#/platform/keyboard';
import { social } from '#/social';

const TYPED_MS = 300;

/** Looks for people while somebody types. */
export function useSearch(token: string, open: boolean) {
  const [query, setQuery] = useState('');
  /** Of the last query that was answered, `UNREACHED` when it failed; null shows the chats. */
  const [results, setResults] = useState<UserSummary[] | null>(null);
  const asked = useRef(0);
  if (!open && (query || results)) {
    setQuery('');
    setResults(null);
  }
  const wanted = query.trim();

  useEffect(() => {
    const question = (asked.current += 1);
    if (!wanted) return undefined;
    const show = (found: UserSummary[]) => question === asked.current && setResults(found);
    let stop = () => {};
    const timer = setTimeout(() => {
      stop = loadSurely(async () => {
        try {
          show((await social.searchUsers(token, wanted)).users ?? []);
        } catch (error) {
          show(UNREACHED);
          throw error;
        }
      });
    }, TYPED_MS);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [token, wanted]);

  return {
    query,
    type(text: string) {
      setQuery(text);
      if (!text.trim()) setResults(null);
    },
    results,
    active: wanted !== '' || results !== null,
    clear() {
      setQuery('');
      setResults(null);
      hideKeyboard();
    },
  };
}
