import type { Reply } from '#/contract';
import type { DmMessage, SentKind } from '#/contract/chat';
import * as check from '../../check';
import type { Core } from '../../core';
import { countShareByMessage } from '../../posts/shares';
import { refuse } from '../../refusal';
import type { SignedIn } from '../../route';
import { refuseTakenBack } from '../../takenBack';
import { addMessage, readDraft, sentBefore } from '../acts';
import { hasCome, hasWritten, toMessages, type MessageRow } from '../messages';
import { viewOf, type Side, type Threads } from './threads';

const KINDS: SentKind[] = ['text', 'image', 'video', 'voice', 'post', 'moment', 'story', 'call'];
const WAIT = 'WAIT|You can send more messages after they accept your request.';

/** Sends a message; the first one to a stranger is a request. */
export function send(
  core: Core,
  threads: Threads,
  { me, page, body }: SignedIn<'/dm/send'>,
): Reply<'/dm/send'> {
  const { db, people } = core;
  const known = sentBefore(db, me.id, body.client_id);
  if (known) return answer(threads.mine(me.id, known.chat_id), known);
  refuseTakenBack(core, me.id, check.optionalId(body.client_id, 'The id of the message'));
  const side = sideOf();
  const { thread_id, peer_id: peer } = side;
  threads.refuseBlocked(me.id, peer);
  if (!threads.peerAccepts(side)) {
    const account = people.byId(peer);
    const hasHad = body.kind === 'call' ? hasCome : hasWritten;
    if (hasHad(db, thread_id, me.id)) refuse(403, WAIT);
    if (!account || !people.mayMessage(me.id, account)) {
      refuse(403, "This account doesn't take message requests.");
    }
  }

  const kind = check.oneOf(body.kind ?? 'text', KINDS, 'The kind of message');
  const draft = readDraft(core, viewOf(side), kind, body);
  const row = addMessage(db, thread_id, me.id, { ...draft, shared_id: sharedBy(core, me.id, kind, body) });
  // Writing accepts the chat. Where the receiver follows the sender, it stays accepted should that end.
  db.run('UPDATE thread_sides SET accepted = 1, hidden = 0 WHERE user_id = ? AND peer_id = ?', me.id, peer);
  db.run(
    'UPDATE thread_sides SET hidden = 0, accepted = max(accepted, ?) WHERE user_id = ? AND peer_id = ?',
    people.follows(peer, me.id),
    peer,
    me.id,
  );

  const messageFor = (viewer: string) => toMessages(core, viewer, [row])[0] as DmMessage;
  tell(messageFor(me.id));
  return answer(side, row);

  function answer(in_: Side, sent: MessageRow): Reply<'/dm/send'> {
    const message = toMessages(core, me.id, [sent])[0] as DmMessage;
    return { thread_id: in_.thread_id, message, waiting_accept: threads.isWaiting(in_) };
  }

  function sideOf(): Side {
    const thread = check.optionalId(body.thread_id, 'The conversation');
    if (thread !== null) return threads.mine(me.id, thread);
    return threads.open(me.id, threads.named(me.id, body).id);
  }

  function tell(mine: DmMessage): void {
    const { username, name, avatar_kind, avatar_ref } = people.summary(me.id);
    const event = {
      type: 'dm' as const,
      thread_id,
      from: me.id,
      kind,
      sender: { username, name, avatar_kind, avatar_ref },
      ts: row.created_at,
    };
    core.emit(me.id, { ...event, message: mine, muted: side.muted_msgs === 1 }, page);
    if (peer === me.id) return;
    const muted = threads.with(peer, me.id)?.muted_msgs === 1;
    const theirs = messageFor(peer);
    core.emit(peer, { ...event, message: theirs, muted });
    if (muted) return;
    if (body.note_reply === true && db.get('SELECT 1 FROM notes WHERE author_id = ?', peer)) {
      // `notify` pushes to closed phones by itself.
      people.notify({ to: peer, actor: me.id, kind: 'note_reply', target: 'chat' });
    } else if (kind !== 'call') {
      core.push.send({ type: 'dm', to: peer, from: me.id, username, thread_id, message: theirs });
    }
  }
}

/** The id of what is shared, if the sender may see it. */
function sharedBy(core: Core, me: string, kind: SentKind, body: SignedIn<'/dm/send'>['body']): string | null {
  if (kind !== 'post' && kind !== 'moment' && kind !== 'story') return null;
  const id = check.id(kind === 'story' ? body.story_id : body.post_id, 'What you share');
  const family = kind === 'post' ? 'voice' : kind;
  if (core.content.of(family)?.canSee(me, id) !== true) refuse(404, "That isn't there any more");
  if (family !== 'story') countShareByMessage(core, family, id, me);
  return id;
}
