import type { Tab } from '#/lib/shellSlots';
import { createStore, useStore } from '#/lib/store';

const visible = createStore<Tab>('home');

/** Changed at the moment of a tap: only the two panes concerned draw again before the shell follows. */
export const setVisibleTab = (tab: Tab) => visible.set(tab);

export const useIsVisibleTab = (tab: Tab) => useStore(visible, (shown) => shown === tab);
