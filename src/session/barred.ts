import { changeText } from '#/lib/keepText';
import { restrictionNews } from '#/lib/restriction';
import * as kv from '#/platform/kv';
import { isSessionStored, loadAccounts, type Session } from '#/sessionStore';
import { accountsState } from './state';

/** Accounts of this phone that can't be used, by user id: until when, in Unix seconds; null for no end. */
type Barred = Record<string, number | null>;

const KEY = 'kivo.barred.v1';

/** What the server last said of an account. It counts at the next start; nobody is moved in the middle of something. */
export function noteBarred(userId: string, until: number | null | undefined): void {
  void read().then((held) => {
    if (held[userId] === until) return;
    const change = (text: string | null) => JSON.stringify({ ...parse(text), [userId]: until });
    return changeText(KEY, change).catch(() => undefined);
  });
}

restrictionNews.on((token, restriction) => {
  const { session, accounts } = accountsState.get();
  const account = [session, ...(accounts ?? [])].find((each) => each?.token === token);
  if (!account) return;
  const until = restriction?.kind === 'timeout' ? restriction.until : null;
  noteBarred(account.user.user_id, restriction ? until : undefined);
});

/** The account that was used last and can be used; where none can, the one that was used last. */
export async function usable(last: Session | null): Promise<Session | null> {
  const barred = await read();
  const isFree = ({ user }: Session) => {
    const until = barred[user.user_id];
    return until === undefined || (until !== null && until * 1000 <= Date.now());
  };
  if (last && isFree(last)) return last;
  const accounts = await loadAccounts();
  const [newest] = accounts;
  // Older versions noted nothing: where they had left nobody signed in, the session of the newest account had ended.
  if (!last && newest && (await isNew()) && !(await isSessionStored())) {
    barred[newest.user.user_id] = null;
    noteBarred(newest.user.user_id, null);
  }
  return accounts.find(isFree) ?? last;
}

const isNew = () =>
  kv.get(KEY).then(
    (text) => text === null,
    () => false,
  );

const read = () => kv.get(KEY).then(parse, () => parse(null));

function parse(text: string | null): Barred {
  try {
    return (JSON.parse(text ?? '{}') as Barred | null) ?? {};
  } catch {
    return {};
  }
}
