import { expect, test, vi } from 'vitest';
import type { CallEvent } from '#/contract/events';
import { emitCallEvent, onCallEvent } from './callBus';
import { clockOf, createCallClock } from './clock';
import { readState } from './directMedia';
import { askBeforeCall, startFailure, usableServers } from './media';
import { unknownMember, updateTile } from './tiles';

test('one event reaches everybody who listened when it came, once', () => {
  const heard: string[] = [];
  const event: CallEvent = { type: 'group_call_mute', group_id: 'g', on: true };
  const last = () => heard.push('last');
  onCallEvent(() => {
    heard.push('first');
    stopLast();
    onCallEvent(() => heard.push('late'));
    throw new Error('no');
  });
  const stopLast = onCallEvent(last);
  onCallEvent(last);
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  emitCallEvent(event);
  expect(heard).toEqual(['first', 'last']);
  emitCallEvent(event);
  expect(heard).toEqual(['first', 'last', 'first', 'late']);
});

test('a call is counted by the time that has passed, also where timers run late', () => {
  vi.useFakeTimers();
  const clock = createCallClock();
  clock.start();
  vi.advanceTimersByTime(2_500);
  expect(clock.seconds.get()).toBe(2);
  clock.start();
  vi.setSystemTime(0);
  expect(clock.stop()).toBe(2);
  vi.useRealTimers();
  expect([0, 65, 6005].map(clockOf)).toEqual(['00:00', '01:05', '100:05']);
});

test('relays without an address or credentials are left out', () => {
  const stun = { urls: ['stun:one:1', 'stun:'] };
  const relay = { urls: 'turn:two', username: 'u', credential: 'c' };
  const servers = [stun, { urls: '' }, { urls: 'turn:three' }, relay];
  expect(usableServers(servers)).toEqual([{ urls: ['stun:one:1'] }, { ...relay, urls: ['turn:two'] }]);
});

test.each([
  [new Error('permission denied'), 'Microphone / camera permission is off — turn it on in Settings.'],
  [new Error('Requested device not found'), 'Requested device not found'],
  [undefined, 'Could not start the call.'],
])('what kept a call from starting is said', (error, text) => {
  expect(startFailure(error)).toBe(text);
});

test('a page without https rings nobody, and says why', async () => {
  vi.stubGlobal('window', { isSecureContext: false });
  await expect(askBeforeCall(false)).rejects.toThrow('only to https pages');
  vi.unstubAllGlobals();
});

test('the other app may tell of itself what this one doesn’t know, which is ignored', () => {
  expect(readState('{"t":"cam","v":false}')).toEqual({ t: 'cam', v: false });
  for (const odd of ['', 'null', '{"t":"x","v":true}', '[', 7]) expect(readState(odd)).toBeNull();
});

test('a member who is known keeps their name when only their id comes', () => {
  const ada = { user_id: 'a', name: 'Ada', username: 'ada' };
  let tiles = updateTile([], unknownMember('a'), { front: false });
  expect(tiles).toEqual([{ user_id: 'a', name: 'Someone', front: false }]);
  tiles = updateTile(tiles, ada);
  tiles = updateTile(tiles, unknownMember('a'), { forcedMute: true });
  expect(tiles).toEqual([{ ...ada, front: false, forcedMute: true }]);
});
