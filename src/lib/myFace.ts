import type { UserSummary } from '#/contract/user';
import { createStore, useStore } from './store';

/** How the signed-in person looks, for the places that draw them without asking the server. */
export interface MyFace {
  avatarKind: UserSummary['avatar_kind'];
  avatarRef: string | null;
  ring: string | null;
}

const NO_FACE: MyFace = { avatarKind: null, avatarRef: null, ring: null };
const face = createStore(NO_FACE);

export function setMyFace(changes: Partial<MyFace>): void {
  face.set((held) => {
    const next = { ...held, ...changes };
    const same =
      next.avatarKind === held.avatarKind && next.avatarRef === held.avatarRef && next.ring === held.ring;
    return same ? held : next;
  });
}

export function clearMyFace(): void {
  face.set(NO_FACE);
}

/** Whether anything is known yet. */
export const hasMyFace = () => face.get() !== NO_FACE;

export function useMyFace(): MyFace {
  return useStore(face);
}
