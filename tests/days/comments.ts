/*
 * Has each hand write comments on random Moments, and checks at the end that the server's table
 * holds what the authors want. The list `all` is the shared state: `write` adds to it, `send`
 * moves a comment from sending to sent or returned, and a returned one is tried again or given up.
 * Endings of the app settle what is open as unknown, `mend` retries what came back, and `faults`
 * then compares texts and posts with the rows.
 */
import type { SentComment } from '#/lib/comments/commentList';
import { PATIENCE_MS, type Day, type Habit, type Hand } from './world';

interface Comment {
  on: Hand;
  postId: string;
  /** As it was written, and corrected after a failure. */
  texts: string[];
  /** "unknown": the app was ended before it told its author whether it is there. */
  wanted: 'there' | 'gone' | 'unknown';
  state: 'sending' | 'returned' | 'sent';
  /**
   * What the latest `post` answered. The next try hands it back, and giving up finds the list's
   * item by its key.
   */
  before?: SentComment;
}

const MOST_TRIES = 5;

/** People comment on Moments; what fails comes back to the field, and goes out again as it was or corrected, or is given up. */
export function comments({ chance, clock, moments, server, tell }: Day): Habit {
  const all: Comment[] = [];

  function write(hand: Hand): void {
    if (!hand.phone.app()?.session()) return;
    // A comment that came back goes before a new one, the oldest first.
    const returned = all.find(({ on, state }) => on === hand && state === 'returned');
    if (returned) return chance.happens(0.2) ? giveUp(returned) : again(returned, chance.happens(0.5));
    // The count makes the text unique, which `faults` needs to find its row.
    const text = `Comment ${all.length} by ${hand.owner.name}`;
    const comment: Comment = {
      on: hand,
      postId: chance.pick(moments),
      texts: [text],
      wanted: 'there',
      state: 'sending',
    };
    all.push(comment);
    send(comment, false);
  }

  function again(comment: Comment, isChanged: boolean): void {
    // Built on the first text: "Comment 4 by …" becomes "Comment 4 by … (2)", then "… (3)".
    if (isChanged) comment.texts.push(`${comment.texts[0]} (${comment.texts.length + 1})`);
    send(comment, isChanged);
  }

  function giveUp(comment: Comment): void {
    const { on, postId, texts, before } = comment;
    tell(`${on.phone.name} gives up "${texts.at(-1)}"`);
    const list = on.phone.app()!.comments(postId)!;
    // Read before `giveUp`, which may change the list.
    const isListed = list.items.get().some(({ client_id }) => client_id === before?.key);
    if (before) list.giveUp(before);
    // One that is in the list already stays there when it is given up.
    comment.wanted = isListed ? 'unknown' : 'gone';
    // Here it means only that nothing more is to be done, so `mend` and `write` leave it alone.
    comment.state = 'sent';
  }

  function send(comment: Comment, isChanged: boolean): void {
    const { on, postId, texts, before } = comment;
    const text = texts.at(-1)!;
    tell(`${on.phone.name} comments "${text}"`);
    const draft = { text, parentId: null, voice: null, before, isChanged };
    const posted = on.phone.app()!.comments(postId)!.post(draft, on.owner.username);
    comment.before = posted.comment;
    comment.state = 'sending';
    posted.sent.then(
      () => (comment.state = 'sent'),
      (error: Error) => {
        // A failure that comes after the comment was settled elsewhere must not bring it back to
        // life.
        if (comment.state === 'sent') return;
        comment.state = 'returned';
        tell(`${on.phone.name} has "${text}" back: ${error.message}`);
      },
    );
  }

  return {
    acts: [[3, write]],

    disturbed(hand, how) {
      // The page with the comments closes, and what wasn't sent goes with it.
      if (how === 'told') return;
      for (const comment of all) {
        if (comment.on !== hand || comment.state === 'sent') continue;
        comment.wanted = 'unknown';
        comment.state = 'sent';
      }
    },

    async mend() {
      const waiting = () => all.filter(({ state }) => state !== 'sent');
      for (let tries = 0; waiting().length > 0 && tries < MOST_TRIES; tries += 1) {
        // Those still sending are only waited for; a second try could double them.
        for (const comment of waiting()) if (comment.state === 'returned') again(comment, false);
        await clock.pass(PATIENCE_MS);
      }
    },

    faults() {
      const rows = server
        .app()!
        .db.all<{ text: string; post_id: string }>('SELECT text, post_id FROM comments');
      return all.flatMap(({ texts, wanted, postId, state }) => {
        const text = texts.at(-1)!;
        // Looks for all its texts, so a first version and its correction both being public counts
        // as two. That check comes before "unknown": even a comment with an open fate may be there
        // once at most.
        const places = rows.filter((row) => texts.includes(row.text));
        if (places.length > 1) return [`"${text}" is public ${places.length} times`];
        const [place] = places;
        if (wanted === 'unknown') return [];
        if (wanted === 'gone') return place ? [`"${text}" was given up, and is public`] : [];
        if (!place) return [`"${text}" isn't there (${state})`];
        if (place.post_id !== postId) return [`"${text}" is below another post`];
        return place.text === text ? [] : [`"${text}" stands as "${place.text}"`];
      });
    },
  };
}
