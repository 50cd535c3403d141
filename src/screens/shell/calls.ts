import type { GroupCallStay } from '#/contract/calls';
import { Alert, raiseAlert } from '#/lib/appAlert';
import { newClientId } from '#/lib/clientId';
import { errorText } from '#/lib/errorText';
import { insist } from '#/lib/insist';
import { social } from '#/social';
import type { CalledGroup, CallLog, DirectCall, GroupCall } from '#/lib/calls/call';
import type { Convo } from '#/lib/chat/convo';
import { clockOf } from '#/lib/calls/clock';
import { listenAhead, takeEarlyEvents } from '#/lib/calls/earlyEvents';
import { askBeforeCall } from '#/lib/calls/media';
import { takeMic } from '#/lib/voice/micLock';
import { bump, patch, type CallsState, type ShellCore } from './core';

type Change = Partial<DirectCall> | null;

/** A pressed call button. */
interface Press {
  video: boolean;
  /** Whoever has left the chat meanwhile rings nobody there. */
  isStillHere: () => boolean;
  /** Rings the others. */
  invite: (token: string) => Promise<void>;
}

/** The call that the user places, from the first press until its invitation is answered. */
interface Placing {
  /** While the browser asks for the microphone, the user may press in another chat. Later presses count for nothing. */
  step: 'asking' | 'inviting';
  /** The last one. */
  press: Press;
  /** By room: a busy phone answers so fast that its news may overtake the reply that names the room. */
  news: Map<string, Change>;
}

const placing = new WeakMap<ShellCore, Placing>();

/** Shells whose own invitation may stand on the server without their knowing its room. */
const lostInvites = new WeakSet<ShellCore>();

/** Tries for over a minute: people hang up when they lose the connection, and the others must hear of it. */
const GOODBYES = 14;
const PATIENCE_MS = 5_000;

/** Somebody waits with the phone at the ear: what failed is sent again at once or not at all. */
function patiently(): () => boolean {
  const since = Date.now();
  return () => Date.now() - since < PATIENCE_MS;
}

export const hasCall = ({ calls }: ShellCore) => Boolean(calls.get().directCall || calls.get().groupCall);

/** Changes the call only while it is still the one in this room; null ends it. */
export function updateDirectCall(core: ShellCore, room: string, changes: Change): void {
  const call = core.calls.get().directCall;
  if (call?.room === room) patch(core.calls, { directCall: changes && { ...call, ...changes } });
  else placing.get(core)?.news.set(room, changes);
}

export function updateGroupCall(core: ShellCore, groupId: string, changes: Partial<GroupCall> | null): void {
  const call = core.calls.get().groupCall;
  if (call?.group_id === groupId) patch(core.calls, { groupCall: changes && { ...call, ...changes } });
}

export async function startCall(
  core: ShellCore,
  { user }: Convo,
  video: boolean,
  isStillHere = () => true,
): Promise<void> {
  if (!user.user_id) return;
  const invite = async (token: string) => {
    lostInvites.add(core);
    const invitation = { to_username: user.username, user_id: user.user_id, video };
    // If the first invitation rings already, a repeated one takes its place.
    const { room } = await insist(() => social.callInvite(token, invitation), patiently());
    lostInvites.delete(core);
    if (!core.alive || hasCall(core)) return hangUp(token, room);
    patch(core.calls, { directCall: { room, peer: user, video, role: 'caller', phase: 'ringing' } });
    const news = placing.get(core)?.news.get(room);
    // After the call screen has seen the call, as that notes in the chat what became of it.
    if (news !== undefined) setTimeout(() => updateDirectCall(core, room, news));
  };
  await place(core, { video, isStillHere, invite });
}

export async function startGroupCall(
  core: ShellCore,
  { group_id, name, joins = false }: CalledGroup,
  video: boolean,
  isStillHere = () => true,
): Promise<void> {
  const invite = async (token: string) => {
    listenAhead();
    const stay = newClientId();
    const started = joins
      ? social.groupCallJoin(token, group_id, stay)
      : social.groupCallStart(token, group_id, video, stay);
    const { peers = [], ...running } = await started.catch((error) => {
      // Perhaps only the reply was lost: the user must not stay in a call that isn't on show.
      leave(token, { group_id, stay });
      throw error;
    });
    if (!core.alive || hasCall(core)) return leave(token, { group_id, stay });
    patch(core.calls, { groupCall: { ...pickCall(running), group_id, stay, name, phase: 'active', peers } });
  };
  await place(core, { video, isStillHere, invite });
}

async function place(core: ShellCore, press: Press): Promise<void> {
  const { token } = core.host.session;
  if (!token || hasCall(core)) return;
  const before = placing.get(core);
  if (before?.step === 'asking') before.press = press;
  if (before) return;
  const call: Placing = { step: 'asking', press, news: new Map() };
  placing.set(core, call);
  try {
    await askBeforeCall(press.video);
    if (!press.video && call.press.video) await askBeforeCall(true);
    call.step = 'inviting';
    // Another call may have come, or the account changed, before the user answered.
    if (!core.alive || hasCall(core) || !call.press.isStillHere()) return;
    // Beneath the call a recording would go on unseen.
    takeMic();
    await call.press.invite(token);
  } catch (error) {
    for (const [room, changes] of call.news) if (changes?.phase === 'connected') hangUp(token, room);
    if (core.alive) tellFailure(core, errorText(error, 'Could not start the call.'));
  } finally {
    placing.delete(core);
  }
}

/** Two people may have called each other at once: the call that comes of it says more than why one's own failed. */
function tellFailure(core: ShellCore, why: string): void {
  if (hasCall(core)) return;
  const lower = raiseAlert('Call failed', why);
  const stop = core.calls.subscribe(() => {
    if (!hasCall(core)) return;
    stop();
    lower();
  });
}

export async function acceptCall(core: ShellCore): Promise<void> {
  const { token } = core.host.session;
  const { room, phase } = core.calls.get().directCall ?? {};
  if (!token || !room || phase !== 'incoming') return;
  try {
    await insist(() => social.callAccept(token, room), patiently());
    if (core.calls.get().directCall?.room !== room) hangUp(token, room);
    updateDirectCall(core, room, { phase: 'connected' });
  } catch (error) {
    const call = core.calls.get().directCall;
    // The other tap of a double tap may have got through.
    if (!core.alive || call?.room !== room || call.phase !== 'incoming') return;
    updateDirectCall(core, room, null);
    // The answer may have got through, and only the reply was lost.
    hangUp(token, room);
    Alert.alert('Could not accept', errorText(error));
  }
}

/** The other person has answered. Every tab of the caller hears of it, and only one has placed the call. */
export function takeAccept(core: ShellCore, room: string): void {
  const isOnShow = core.calls.get().directCall?.room === room;
  if (isOnShow || placing.has(core)) updateDirectCall(core, room, { phase: 'connected' });
  else if (lostInvites.has(core)) hangUp(core.host.session.token, room);
}

export function hangUpCall(core: ShellCore): void {
  const call = core.calls.get().directCall;
  if (!call) return;
  patch(core.calls, { directCall: null });
  hangUp(core.host.session.token, call.room);
}

/** Tells the caller that the user is busy. */
export function refuseAsBusy(core: ShellCore, room: string): void {
  hangUp(core.host.session.token, room, 'busy');
}

export async function joinGroupCall(core: ShellCore): Promise<void> {
  const { token } = core.host.session;
  const call = core.calls.get().groupCall;
  // Entering it twice would part the user from those in it.
  if (!token || call?.phase !== 'incoming' || call.stay) return;
  const { group_id } = call;
  const stay = newClientId();
  updateGroupCall(core, group_id, { stay });
  listenAhead();
  const isOnShow = () => core.alive && core.calls.get().groupCall?.stay === stay;
  try {
    const { peers = [], ...running } = await social.groupCallJoin(token, group_id, stay);
    if (isOnShow()) updateGroupCall(core, group_id, { ...pickCall(running), phase: 'active', peers });
    else leave(token, { group_id, stay });
  } catch (error) {
    leave(token, { group_id, stay });
    if (!isOnShow()) return;
    updateGroupCall(core, group_id, null);
    Alert.alert('Could not join', errorText(error));
  }
}

/** An offered call is declined without a word to the server: the others go on. */
export function endGroupCall(core: ShellCore): void {
  const call = core.calls.get().groupCall;
  if (!call) return;
  patch(core.calls, { groupCall: null });
  if (call.phase === 'active') leave(core.host.session.token, call);
}

/**
 * The server wasn't heard for so long that it may have ended them, and have forgotten to whom it said so. It may have them
 * still, too: a group's next call would ring nobody.
 */
export function endSilentCalls(core: ShellCore, { directCall, groupCall }: CallsState): void {
  const { token } = core.host.session;
  if (directCall) {
    updateDirectCall(core, directCall.room, null);
    hangUp(token, directCall.room);
  }
  if (groupCall) {
    const { stay, phase } = core.calls.get().groupCall ?? {};
    // It may have been begun or joined since.
    if (stay === groupCall.stay && phase === groupCall.phase) updateGroupCall(core, groupCall.group_id, null);
    if (groupCall.phase === 'active') leave(token, groupCall);
  }
}

/** The shell goes, or the whole page. A call that only rings here goes on ringing on the other phones. */
export function leaveCalls(core: ShellCore): void {
  const { directCall, groupCall } = core.calls.get();
  if (directCall && directCall.phase !== 'incoming') hangUpCall(core);
  if (groupCall) endGroupCall(core);
}

/** The caller's phone writes into the chat what became of the call. */
export async function writeCallLog(
  core: ShellCore,
  { video, connected, secs, peer }: CallLog,
): Promise<void> {
  const { token } = core.host.session;
  const { username, user_id } = peer;
  if (!token || !user_id) return;
  const kind = video ? 'video' : 'voice';
  const text = connected ? `${video ? 'Video' : 'Voice'} call` : `Missed ${kind} call`;
  const duration_s = Math.max(0, Math.round(secs ?? 0));
  const clock = duration_s > 0 ? ` · ${clockOf(duration_s)}` : '';
  // The first try may have arrived, and only its answer was lost.
  const about = { username, user_id, client_id: newClientId() };
  try {
    const line = { ...about, kind: 'call', text, duration_s } as const;
    await insist(() => social.dmSend(token, line), undefined, GOODBYES).catch(() =>
      social.dmSend(token, { ...about, kind: 'text', text: `📞 ${text}${clock}` }),
    );
    bump(core, 'threadRefreshKey', 'messagesRefreshKey');
  } catch {
    // The call itself is over; its line in the chat is missing.
  }
}

function hangUp(token: string, room: string, reason: 'hangup' | 'busy' = 'hangup'): void {
  if (token) insist(() => social.callHangup(token, room, reason), undefined, GOODBYES).catch(() => undefined);
}

/** Ends this stay alone: whoever is back in the call by then stays in it. */
function leave(token: string, { group_id, stay }: GroupCallStay): void {
  takeEarlyEvents();
  if (token)
    insist(() => social.groupCallLeave(token, group_id, stay), undefined, GOODBYES).catch(() => undefined);
}

function pickCall({ video, is_admin, forced_mute }: Pick<GroupCall, 'video' | 'is_admin' | 'forced_mute'>) {
  return { video, is_admin, forced_mute };
}
