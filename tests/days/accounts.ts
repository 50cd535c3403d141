import { PATIENCE_MS, type Day, type Habit, type Hand } from './world';
import { addressOf, PASSWORD } from './yesterday';

/** People change between the accounts of a phone, log out, and log in again. */
export function accounts({ clock, disturb, hands, people, server, tell }: Day): Habit {
  /** Those who are about to log in. */
  const waiting = new Set<Hand>();

  function change(hand: Hand): void {
    const { phone } = hand;
    const app = phone.app();
    const other = app?.accounts().find(({ user }) => user.user_id !== hand.owner.id);
    if (!app?.session()) return logIn(hand);
    if (!other) return;
    tell(`${phone.name} wants to go to the account of ${other.user.name}`);
    disturb(hand, 'switched');
    app.switchTo(other);
  }

  function logOut(hand: Hand): void {
    const { phone, owner } = hand;
    if (!phone.app()?.session()) return;
    tell(`${phone.name} logs out of the account of ${owner.name}`);
    disturb(hand, 'left');
    phone.app()!.logout();
  }

  function logIn(hand: Hand): void {
    const { phone, owner } = hand;
    if (waiting.has(hand) || phone.app()?.isStarting()) return;
    tell(`${phone.name} logs in to the account of ${owner.name}`);
    waiting.add(hand);
    phone
      .app()!
      .logIn(addressOf(owner), PASSWORD)
      .catch((error: Error) => tell(`${phone.name} can't log in: ${error.message}`))
      .finally(() => waiting.delete(hand));
  }

  return {
    acts: [
      [2, change],
      [0.7, logOut],
    ],
    disturbed: (hand, how) => void (how === 'ended' && waiting.delete(hand)),

    async mend() {
      const isOut = ({ phone }: Hand) => !phone.app()?.session();
      if (!hands.some(isOut)) return;
      hands.filter(isOut).forEach(logIn);
      await clock.pass(PATIENCE_MS);
    },

    faults() {
      const faults = people.flatMap(({ id, name }) => {
        const phones = hands.filter(({ phone }) =>
          phone
            .app()
            ?.accounts()
            .some(({ user }) => user.user_id === id),
        );
        const sql = 'SELECT count(*) AS count FROM sessions WHERE account_id = ?';
        const { count } = server.app()!.db.get<{ count: number }>(sql, id)!;
        return count === phones.length ? [] : [`${name} has ${count} sessions on ${phones.length} phones`];
      });
      return [...faults, ...hands.flatMap(findForeign)];
    },
  };

  /** Texts between people of whom nobody is signed in on the phone. */
  function findForeign({ phone }: Hand): string[] {
    const here = new Set(
      phone
        .app()
        ?.accounts()
        .map(({ user }) => user.name),
    );
    const stored = [...phone.kept.texts.values()].join();
    const foreign = [...stored.matchAll(/\d+ (\w+) to (\w+)/g)].find(
      ([, by = '', to = '']) => !here.has(by) && !here.has(to),
    );
    return foreign ? [`${phone.name} has "${foreign[0]}" in its store`] : [];
  }
}
