/*
 * Lets users pick new usernames at random from one pool that all share, so that two can want the
 * same one. A refusal is merely told; what counts as a fault is an app showing another name than
 * the server has.
 */
import type { Day, Habit, Hand } from './world';

/** People take new names, also those that others have given up. */
export function names({ chance, hands, people, server, tell }: Day): Habit {
  // For ann and bob this gives ann, ann2, bob and bob2, and a pick may be the name its user
  // already has.
  const known = people.flatMap(({ username }) => [username, `${username}2`]);

  /** Those who wait for an answer: meanwhile the button takes no press. */
  const waiting = new Set<Hand>();

  function rename(hand: Hand): void {
    const { phone, owner } = hand;
    if (!phone.app()?.session() || waiting.has(hand)) return;
    waiting.add(hand);
    const name = chance.pick(known);
    tell(`${phone.name} wants to be called ${name}`);
    phone
      .app()!
      .rename(name)
      .then(
        () => tell(`${owner.name} is called ${name}`),
        (error: Error) => tell(`${owner.name} can't be called ${name}: ${error.message}`),
      );
  }

  return {
    acts: [[1.5, rename]],
    disturbed: (hand, how) => void (how === 'ended' && waiting.delete(hand)),
    async look() {
      return hands.flatMap(({ phone, owner }) => {
        const sql = 'SELECT username FROM accounts WHERE id = ?';
        const right = server.app()!.db.get<{ username: string }>(sql, owner.id)?.username;
        // Without an app or a session this is undefined, which is a fault as long as the account
        // exists.
        const shown = phone.app()?.session()?.user.username;
        return right === shown ? [] : [`${phone.name} calls its user ${shown}, and they are ${right}`];
      });
    },
  };
}
