import { beforeEach, expect, test } from 'vitest';
import type { CallAudio } from '#/platform/callAudio';
import { createCallSounds, type CallSound } from './audio';

let done: string[];
let open: () => CallSound;

beforeEach(() => {
  done = [];
  const act =
    (name: string) =>
    (...values: boolean[]) => {
      done.push([name, ...values].join(' '));
      // One step that fails leaves out no other.
      throw new Error('no');
    };
  open = createCallSounds({
    start: act('start'),
    stop: act('stop'),
    goOnBehind: act('go on'),
    forceSpeaker: act('speaker'),
    startRingtone: act('ring'),
    stopRingtone: act('stop ring'),
    startRingback: act('ringback'),
    stopRingback: act('stop ringback'),
  } satisfies CallAudio);
});

test('a caller hears it ring in the earpiece until they choose the loudspeaker, also behind other apps', () => {
  const sound = open();
  sound.ringback(true);
  sound.session(true);
  sound.speaker(true);
  sound.ringback(false);
  sound.stop();
  sound.session(true);
  const first = ['start', 'speaker false', 'go on', 'ringback', 'speaker true', 'stop ringback', 'stop'];
  expect(done).toEqual([...first, 'start', 'speaker true']);
});

test('a private call beside a group’s ends without the group’s sound', () => {
  const [group, direct] = [open(), open()];
  group.session(true);
  direct.ringtone(true);
  direct.ringtone(false);
  direct.session(false);
  direct.speaker(false);
  done = [];
  direct.stop();
  expect(done).toEqual(['speaker true']);
  group.stop();
  expect(done).toEqual(['speaker true', 'stop']);
});

test('an invitation that ends leaves another one ringing', () => {
  const [group, direct] = [open(), open()];
  group.ringtone(true);
  direct.ringtone(true);
  group.stop();
  expect(done).not.toContain('stop ring');
  direct.stop();
  expect(done).toContain('stop ring');
});
