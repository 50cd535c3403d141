import { digest } from '../../server/ids';
import { PATIENCE_MS, type Day, type Habit, type Hand } from './world';
import { addressOf, PASSWORD } from './yesterday';

/** After this time the next account or the sign-in pages are there. */
const LOGGING_OUT_MS = 1_500;

/** People change between the accounts of a phone, log out, and log in again. */
export function accounts({ clock, disturb, hands, server, tell }: Day): Habit {
  /** Those who are about to log in. */
  const waiting = new Set<Hand>();
  /** Sessions that were logged out. */
  const over: { on: Hand; token: string }[] = [];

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
    over.push({ on: hand, token: phone.app()!.session()!.token });
    phone.app()!.logout();
    // Nothing can be touched until it is done.
    hand.nextAt = clock.now() + LOGGING_OUT_MS;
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

    async clearWay() {
      const isOut = ({ phone }: Hand) => !phone.app()?.session();
      if (!hands.some(isOut)) return;
      hands.filter(isOut).forEach(logIn);
      await clock.pass(PATIENCE_MS);
    },

    faults() {
      const sql = 'SELECT 1 FROM sessions WHERE token = ?';
      const lives = (token: string) => server.app()!.db.get(sql, digest(token)) !== undefined;
      /** The app was ended at that very moment: whoever opens it sees that they are still logged in. */
      const isThere = ({ on, token }: (typeof over)[number]) =>
        on.phone
          .app()
          ?.accounts()
          .some((account) => account.token === token);
      return [
        ...over
          .filter((each) => lives(each.token) && !isThere(each))
          .map(() => 'a session that was logged out lives on'),
        ...hands.flatMap(({ phone }) =>
          (phone.app()?.accounts() ?? [])
            .filter(({ token }) => !lives(token))
            .map(({ user }) => `${phone.name} lists the account of ${user.name}, whose session is over`),
        ),
        ...hands.flatMap(findForeign),
      ];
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
