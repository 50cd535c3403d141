import { Alert } from '#/lib/appAlert';
import type { PollHandlers } from '#/lib/pollHandlers';
import { isRestricted } from '#/lib/restriction';
import { refuseAsBusy, takeAccept, updateDirectCall, updateGroupCall } from './calls';
import { patch, type ShellCore } from './core';

/** Calls that come, are answered and end. */
export const ringing: PollHandlers<ShellCore> = {
  call_invite({ room, from, video }, core) {
    const { directCall } = core.calls.get();
    if (directCall?.room === room) return;
    // Beneath the wall of a restriction the user couldn't answer.
    if (directCall || isRestricted()) refuseAsBusy(core, room);
    else {
      const call = { room, peer: from ?? {}, video: Boolean(video) };
      patch(core.calls, { directCall: { ...call, role: 'callee', phase: 'incoming' } });
    }
  },
  call_accept: ({ room }, core) => takeAccept(core, room),
  call_end: ({ room }, core) => updateDirectCall(core, room, null),

  group_call_invite({ group_id, name, video, from }, core) {
    const { directCall, groupCall } = core.calls.get();
    if (directCall || groupCall || isRestricted()) return;
    const call = { group_id, name, video: Boolean(video), from };
    patch(core.calls, { groupCall: { ...call, phase: 'incoming', peers: [] } });
  },
  group_call_end: ({ group_id }, core) => updateGroupCall(core, group_id, null),
  group_call_kicked({ group_id }, core) {
    updateGroupCall(core, group_id, null);
    Alert.alert('Removed from the call', 'The group admin removed you from this call.');
  },
};
