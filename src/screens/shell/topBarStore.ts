import { createStore, useStore } from '#/lib/store';

interface TopBarState {
  notifCount: number;
  /** Each change plays the heart's pop again. */
  popKey: number;
}

const state = createStore<TopBarState>({ notifCount: 0, popKey: 0 });

export function setTopBar(changes: Partial<TopBarState>): void {
  state.set((held) => {
    const next = { ...held, ...changes };
    return next.notifCount === held.notifCount && next.popKey === held.popKey ? held : next;
  });
}

export function bumpTopBarPop(): void {
  state.set((held) => ({ ...held, popKey: held.popKey + 1 }));
}

export const useTopBar = () => useStore(state);
