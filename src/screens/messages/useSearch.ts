import { useEffect, useState } from 'react';
import type { UserSummary } from '#/contract/user';
import { loadSurely } from '#/lib/serverBack';
import { UNREACHED } from '#/lib/unreached';
import { hideKeyboard } from '#/platform/keyboard';
import { social } from '#/social';

const TYPED_MS = 300;

/** Looks for people while somebody types. */
export function useSearch(token: string, open: boolean) {
  const [query, setQuery] = useState('');
  /** The people found by the last query that was answered, `UNREACHED` when it failed; null shows the chats. */
  const [results, setResults] = useState<UserSummary[] | null>(null);
  if (!open && (query || results)) {
    setQuery('');
    setResults(null);
  }
  const wanted = query.trim();

  useEffect(() => {
    if (!wanted) return undefined;
    let stop = () => {};
    const timer = setTimeout(() => {
      stop = loadSurely(
        () => social.searchUsers(token, wanted),
        ({ users }) => setResults(users ?? []),
        () => setResults(UNREACHED),
      );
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
