import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { UserSummary } from '#/contract/user';
import { NoAnswer } from '#/lib/insist';
import { setRestriction } from '#/lib/restriction';
import { holdMic } from '#/lib/voice/micLock';
import { social } from '#/social';
import {
  acceptCall,
  endGroupCall,
  hangUpCall,
  joinGroupCall,
  leaveCalls,
  startCall,
  startGroupCall,
  writeCallLog,
} from './calls';
import { begin, patch, createShellCore, type ShellCore } from './core';
import { dispatchPollEvent } from './dispatcher';
import type { Convo } from '#/lib/chat/convo';

const alerts = vi.hoisted(() => vi.fn());
const lowered = vi.hoisted(() => vi.fn());
vi.mock('#/lib/appAlert', () => ({
  Alert: { alert: alerts },
  raiseAlert: (...about: unknown[]) => {
    alerts(...about);
    return lowered;
  },
}));
const askPermissions = vi.hoisted(() => vi.fn());
vi.mock('#/platform/rtc', () => ({ rtc: {}, askBeforeRinging: askPermissions }));

const bodil = { user_id: 'u2', username: 'bodil', name: 'Bodil' } as UserSummary;
const chat: Convo = { thread_id: 't1', user: bodil };

let core: ShellCore;
const direct = () => core.calls.get().directCall;
const group = () => core.calls.get().groupCall;
const invite = (room: string) =>
  dispatchPollEvent(core, { type: 'call_invite', room, from: bodil, video: false });

/** Stands for one request, answered when the test says so. */
function waiting<T>(name: 'callInvite' | 'callAccept' | 'groupCallJoin') {
  let answer!: (reply: T) => void;
  let fail!: (error: Error) => void;
  const reply = new Promise<T>((resolve, reject) => {
    answer = resolve;
    fail = reject;
  });
  const asked = vi.spyOn(social, name).mockReturnValue(reply as never);
  return { answer, fail, asked };
}

beforeEach(() => {
  vi.restoreAllMocks();
  alerts.mockReset();
  lowered.mockReset();
  askPermissions.mockReset().mockResolvedValue(true);
  const session = { token: 'token', user: { user_id: 'u1', username: 'anna' } } as never;
  core = createShellCore({ session } as never);
  begin(core);
  vi.spyOn(social, 'callHangup').mockResolvedValue({});
  vi.spyOn(social, 'groupCallLeave').mockResolvedValue({});
});

describe('placing a call', () => {
  test('a double tap rings once', async () => {
    const { answer, asked } = waiting<{ room: string }>('callInvite');
    const both = [startCall(core, chat, true), startCall(core, chat, true)];
    answer({ room: 'r1' });
    await Promise.all(both);
    expect(asked).toHaveBeenCalledTimes(1);
    expect(direct()).toMatchObject({ room: 'r1', role: 'caller', phase: 'ringing', video: true });
    await startGroupCall(core, { group_id: 'g1', name: 'Trip' }, false);
    expect(group()).toBeNull();
  });

  test.each([
    ['two people', 'callInvite', () => startCall(core, chat, true)],
    ['a group', 'groupCallStart', () => startGroupCall(core, { group_id: 'g1', name: 'Trip' }, true)],
  ] as const)('of %s rings nobody before the microphone is allowed', async (_, name, start) => {
    const asked = vi.spyOn(social, name).mockRejectedValue(new Error('rang'));
    askPermissions.mockResolvedValue(false);
    await start();
    expect(askPermissions).toHaveBeenCalledWith(true);
    expect(alerts.mock.calls).toEqual([['Call failed', expect.stringContaining('permission is off')]]);
    askPermissions.mockRejectedValue(new Error('Requested device not found'));
    await start();
    expect(alerts).toHaveBeenLastCalledWith('Call failed', 'Requested device not found');
    // A call comes while the system asks.
    askPermissions.mockImplementation(async () => (await invite('theirs'), true));
    await start();
    expect(asked).not.toHaveBeenCalled();
    expect(direct()).toMatchObject({ room: 'theirs', phase: 'incoming' });
  });

  test('that others have just ended isn’t begun anew by whoever still saw it', async () => {
    vi.spyOn(social, 'groupCallJoin').mockRejectedValue(new Error('This call has ended'));
    const rang = vi.spyOn(social, 'groupCallStart').mockResolvedValue({} as never);
    await startGroupCall(core, { group_id: 'g1', name: 'Trip', joins: true }, false);
    expect(rang).not.toHaveBeenCalled();
    expect(alerts).toHaveBeenLastCalledWith('Call failed', 'This call has ended');
  });

  test('in another chat, while the browser still asks, rings there alone', async () => {
    let allow = (_: boolean) => {};
    askPermissions.mockReturnValueOnce(new Promise<boolean>((resolve) => (allow = resolve)));
    const asked = vi.spyOn(social, 'callInvite').mockResolvedValue({ room: 'r1' });
    const placed = startCall(core, chat, false);
    const cleo = { user_id: 'u3', username: 'cleo', name: 'Cleo' } as UserSummary;
    await startCall(core, { thread_id: 't2', user: cleo }, true);
    allow(true);
    await placed;
    expect(askPermissions.mock.calls).toEqual([[false], [true]]);
    expect(asked).toHaveBeenCalledOnce();
    expect(direct()).toMatchObject({ peer: cleo, video: true });
  });

  test('from a chat that the user has left meanwhile rings nobody, and ends no recording', async () => {
    const ended = vi.fn();
    onTestFinished(holdMic(ended));
    const asked = vi.spyOn(social, 'callInvite').mockResolvedValue({ room: 'r1' });
    await startCall(core, chat, false, () => false);
    expect(ended).not.toHaveBeenCalled();
    expect(asked).not.toHaveBeenCalled();
  });

  test('ends what was being recorded before it rings', async () => {
    const done: string[] = [];
    onTestFinished(holdMic(() => done.push('recording ended')));
    vi.spyOn(social, 'callInvite').mockImplementation(async () => {
      done.push('rings');
      return { room: 'r1' };
    });
    await startCall(core, chat, false);
    expect(done).toEqual(['recording ended', 'rings']);
  });

  test('a call that came meanwhile stays, and the new room is hung up', async () => {
    const { answer, asked } = waiting<{ room: string }>('callInvite');
    const placed = startCall(core, chat, false);
    await vi.waitFor(() => expect(asked).toHaveBeenCalled());
    await invite('theirs');
    answer({ room: 'mine' });
    await placed;
    expect(direct()).toMatchObject({ room: 'theirs', phase: 'incoming' });
    expect(social.callHangup).toHaveBeenCalledWith('token', 'mine', 'hangup');
  });

  test.each([
    ['who is busy ends it', 'call_end', null],
    ['who accepts is connected', 'call_accept', { phase: 'connected' }],
  ] as const)('%s, also when the news overtake the reply', async (_, type, call) => {
    const { answer } = waiting<{ room: string }>('callInvite');
    const placed = startCall(core, chat, false);
    await dispatchPollEvent(core, { type, room: 'r1' });
    answer({ room: 'r1' });
    await placed;
    expect(direct()?.phase).toBe('ringing');
    await new Promise((resolve) => setTimeout(resolve));
    if (call) expect(direct()).toMatchObject(call);
    else expect(direct()).toBeNull();
  });

  test('a refusal is told in the server’s words', async () => {
    const { fail } = waiting('callInvite');
    const placed = startCall(core, chat, false);
    fail(new Error('You can’t call this account.'));
    await placed;
    expect(alerts).toHaveBeenCalledWith('Call failed', 'You can’t call this account.');
    expect(direct()).toBeNull();
  });

  test('of two people who call each other at once nobody is told that a call failed', async () => {
    const crossing = waiting('callInvite');
    const placed = startCall(core, chat, false);
    await vi.waitFor(() => expect(crossing.asked).toHaveBeenCalled());
    await invite('theirs');
    crossing.fail(new Error('They are calling you right now'));
    await placed;
    expect(alerts).not.toHaveBeenCalled();

    // The refusal may be faster than the call.
    hangUpCall(core);
    const refused = waiting('callInvite');
    refused.fail(new Error('They are calling you right now'));
    await startCall(core, chat, false);
    expect(alerts).toHaveBeenCalledOnce();
    expect(lowered).not.toHaveBeenCalled();
    await invite('again');
    expect(lowered).toHaveBeenCalledOnce();
  });
});

describe('answers that come late', () => {
  test.each([
    ['accepted', (reply: ReturnType<typeof waiting>) => reply.answer({})],
    ['refused', (reply: ReturnType<typeof waiting>) => reply.fail(new Error('gone'))],
  ])('an earlier call %s leaves the next one ringing', async (_, settle) => {
    await invite('first');
    const reply = waiting('callAccept');
    const accepted = acceptCall(core);
    await dispatchPollEvent(core, { type: 'call_end', room: 'first' });
    await invite('second');
    settle(reply);
    await accepted;
    expect(direct()).toMatchObject({ room: 'second', phase: 'incoming' });
    expect(alerts).not.toHaveBeenCalled();
  });

  test('of two taps on accept, one that fails leaves the call that the other has connected', async () => {
    await invite('r1');
    vi.spyOn(social, 'callAccept').mockResolvedValueOnce({}).mockRejectedValueOnce(new Error('too late'));
    await Promise.all([acceptCall(core), acceptCall(core)]);
    expect(direct()).toMatchObject({ room: 'r1', phase: 'connected' });
    expect(alerts).not.toHaveBeenCalled();
  });

  test('a group call joined after it left the screen is left again, and two taps enter it once', async () => {
    patch(core.calls, {
      groupCall: { group_id: 'g1', name: '', video: false, phase: 'incoming', peers: [] },
    });
    const { answer, asked } = waiting('groupCallJoin');
    const joined = joinGroupCall(core);
    await joinGroupCall(core);
    expect(asked).toHaveBeenCalledTimes(1);
    patch(core.calls, { groupCall: null });
    answer({ peers: [], video: false });
    await joined;
    expect(group()).toBeNull();
    expect(social.groupCallLeave).toHaveBeenCalledWith('token', 'g1', asked.mock.calls[0]![2]);
  });
});

describe('a lost reply leaves nobody alone in a call', () => {
  const accept = (room: string) => dispatchPollEvent(core, { type: 'call_accept', room });
  const hungUp = () => vi.mocked(social.callHangup).mock.calls.map(([, room]) => room);

  test('to an invitation: only the page that sent it ends the call that nobody sees', async () => {
    await accept('of another tab');
    const { fail } = waiting('callInvite');
    const placed = startCall(core, chat, false);
    await accept('quick');
    fail(new Error('no network'));
    await placed;
    await accept('lost');
    expect(hungUp()).toEqual(['quick', 'lost']);
  });

  test('to an answer', async () => {
    await invite('r1');
    vi.spyOn(social, 'callAccept').mockRejectedValue(new Error('no network'));
    await acceptCall(core);
    expect([direct(), hungUp()]).toEqual([null, ['r1']]);
  });

  test('to starting or joining a group’s call; the next try goes on', async () => {
    const lost = new NoAnswer('offline');
    const started = vi.spyOn(social, 'groupCallStart').mockRejectedValue(lost);
    await startGroupCall(core, { group_id: 'g1', name: 'Trip' }, false);
    patch(core.calls, {
      groupCall: { group_id: 'g1', name: '', video: false, phase: 'incoming', peers: [] },
    });
    const joined = vi.spyOn(social, 'groupCallJoin').mockRejectedValue(lost);
    await joinGroupCall(core);
    const left = vi.mocked(social.groupCallLeave).mock.calls.map(([, , stay]) => stay);
    expect(left).toEqual([started.mock.calls[0]![3], joined.mock.calls[0]![2]]);
    expect(left).not.toContain(undefined);
  });
});

test('a shell that goes ends the call it is in; one that only rings goes on elsewhere', async () => {
  await invite('r1');
  leaveCalls(core);
  expect(social.callHangup).not.toHaveBeenCalled();
  patch(core.calls, {
    directCall: { room: 'r1', peer: bodil, video: false, role: 'callee', phase: 'connected' },
  });
  leaveCalls(core);
  expect(social.callHangup).toHaveBeenCalledWith('token', 'r1', 'hangup');
});

test('whoever hangs up without a connection is still taken out of the call, and an answer gets through a short gap', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const lost = new NoAnswer('offline');
  await invite('r1');
  const accept = vi.spyOn(social, 'callAccept').mockRejectedValueOnce(lost).mockResolvedValue({});
  void acceptCall(core);
  await vi.advanceTimersByTimeAsync(1000);
  expect(accept).toHaveBeenCalledTimes(2);
  expect(direct()?.phase).toBe('connected');
  vi.mocked(social.callHangup).mockRejectedValue(lost);
  hangUpCall(core);
  await vi.advanceTimersByTimeAsync(30_000);
  vi.mocked(social.callHangup).mockReset().mockResolvedValue({});
  await vi.advanceTimersByTimeAsync(30_000);
  expect(social.callHangup).toHaveBeenCalledOnce();
});

test('whoever leaves a group’s call without a connection and calls somebody else is still taken out of it', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  patch(core.calls, {
    groupCall: { group_id: 'g1', name: '', video: false, phase: 'active', peers: [] },
  });
  const left = vi.mocked(social.groupCallLeave).mockRejectedValueOnce(new NoAnswer('offline'));
  endGroupCall(core);
  waiting('callInvite');
  void startCall(core, chat, false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(left).toHaveBeenCalledTimes(2);
});

describe('calls that come in', () => {
  test('under the wall of a restriction are told busy', async () => {
    setRestriction({ until: Date.now() / 1000 + 60 });
    await invite('r1');
    expect(direct()).toBeNull();
    expect(social.callHangup).toHaveBeenCalledWith('token', 'r1', 'busy');
    setRestriction(null);
  });

  test('a second one is told busy, the same one twice is not', async () => {
    await invite('r1');
    await invite('r1');
    expect(social.callHangup).not.toHaveBeenCalled();
    await invite('r2');
    expect(social.callHangup).toHaveBeenCalledWith('token', 'r2', 'busy');
    expect(direct()?.room).toBe('r1');
  });

  test('a group’s offer is dropped during a call; declining one tells nobody', async () => {
    const offer = {
      type: 'group_call_invite',
      group_id: 'g1',
      name: 'Trip',
      video: true,
      from: bodil,
    } as const;
    await invite('r1');
    await dispatchPollEvent(core, offer);
    expect(group()).toBeNull();
    hangUpCall(core);
    await dispatchPollEvent(core, offer);
    expect(group()).toMatchObject({ phase: 'incoming', name: 'Trip', from: bodil });
    expect(social.groupCallLeave).not.toHaveBeenCalled();
  });
});

test('the chat keeps one line of the call, as plain text when the server takes no other', async () => {
  const sent = vi
    .spyOn(social, 'dmSend')
    .mockRejectedValueOnce(new Error('no'))
    .mockResolvedValue({} as never);
  await writeCallLog(core, { video: false, connected: true, secs: 3725.2, peer: bodil });
  const client_id = sent.mock.calls[0]?.[1].client_id;
  expect(client_id).toBeTruthy();
  expect(sent.mock.calls.map(([, draft]) => draft)).toEqual([
    { username: 'bodil', user_id: 'u2', client_id, kind: 'call', text: 'Voice call', duration_s: 3725 },
    { username: 'bodil', user_id: 'u2', client_id, kind: 'text', text: '📞 Voice call · 62:05' },
  ]);
  sent.mockClear();
  await writeCallLog(core, { video: true, connected: false, peer: bodil });
  expect(sent).toHaveBeenCalledWith(
    'token',
    expect.objectContaining({ text: 'Missed video call', duration_s: 0 }),
  );
});
