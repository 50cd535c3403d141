import { useState } from 'react';
import type { GroupState } from '#/contract/groups';
import { errorText } from '#/lib/errorText';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import { social } from '#/social';
import { removeGroupPicture, setGroupPicture } from './setGroupPicture';

const FAILED = 'Something went wrong';

/** What can be done with a group and its members. `onChanged` gets the group as the server has it afterwards. */
export function useGroupAdmin(
  token: string,
  groupId: string,
  onChanged: (state: GroupState) => void,
  onLeft: () => void,
) {
  const [running, setRunning] = useState(0);
  const [error, setError] = useState('');
  /** The picked picture, shown while it uploads. */
  const [photo, setPhoto] = useState<PickedAsset | null>(null);

  const startHere = usePlace(groupId);
  /** Shows a failure on the page, or over all pages once the user has left this one. */
  const tell = (failure: unknown, isStillHere: () => boolean) => {
    const text = errorText(failure, FAILED);
    if (isStillHere()) setError(text);
    else showToast(text);
  };

  /** Answers whether the server took the change. */
  async function run(call: Promise<GroupState | null>): Promise<boolean> {
    const isStillHere = startHere();
    setRunning((count) => count + 1);
    setError('');
    try {
      const state = await call;
      if (state) onChanged(state);
      return true;
    } catch (failure) {
      tell(failure, isStillHere);
      return false;
    } finally {
      setRunning((count) => count - 1);
    }
  }
  async function end(call: Promise<unknown>): Promise<void> {
    const isStillHere = startHere();
    // Cleared first, so that the same error is told a second time.
    setError('');
    try {
      await call;
      onLeft();
    } catch (failure) {
      tell(failure, isStillHere);
    }
  }

  return {
    busy: running > 0,
    error,
    photo,
    rename: (name: string) => run(social.groupUpdate(token, groupId, { name })),
    removePicture() {
      setPhoto(null);
      return run(removeGroupPicture(token, groupId));
    },
    async setPicture(asset: PickedAsset) {
      setPhoto(asset);
      await run(setGroupPicture(token, groupId, asset));
      setPhoto((shown) => (shown === asset ? null : shown));
    },
    add: (ids: string[]) => run(social.groupAdd(token, groupId, ids)),
    mute: (id: string, seconds: number) => run(social.groupMute(token, groupId, id, seconds)),
    setAdmin: (id: string, on: boolean) => run(social.groupAdmin(token, groupId, id, on)),
    remove: (id: string) => run(social.groupRemove(token, groupId, id)),
    leave: () => end(social.groupLeave(token, groupId)),
    deleteForAll: () => end(social.groupDelete(token, groupId)),
  };
}
