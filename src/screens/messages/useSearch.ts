import { useEffect, useRef, useState } from 'react';
import type { UserSummary } from '#/contract/user';
import { hideKeyboard } from '#/platform/keyboard';
import { social } from '#/social';

const TYPED_MS = 300;

/** Looks for people while somebody types. */
export function useSearch(token: string, open: boolean) {
  const [query, setQuery] = useState('');
  /** Of the last query that was answered; null shows the chats. */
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
    const timer = setTimeout(() => {
      social
        .searchUsers(token, wanted)
        .then(({ users }) => users ?? [])
        .catch(() => [])
        .then((found) => question === asked.current && setResults(found));
    }, TYPED_MS);
    return () => clearTimeout(timer);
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
