import { createStore, useStore } from '#/lib/store';

/** What a tab that plays by itself, or tells what was seen, must know, also while its pane is hidden and draws nothing new. */
export interface TabState {
  /** Nothing covers the tab. */
  visible: boolean;
  /** The tab is the chosen one. */
  tabOn: boolean;
}

const hidden: TabState = { visible: false, tabOn: false };
/** The app begins at home: what is drawn there first needn't be drawn again. */
const states = {
  home: createStore<TabState>({ visible: true, tabOn: true }),
  feed: createStore(hidden),
  feeds: createStore(hidden),
  profile: createStore(hidden),
};

export function setTabState(tab: keyof typeof states, next: TabState): void {
  states[tab].set((held) => (held.visible === next.visible && held.tabOn === next.tabOn ? held : next));
}

export const useTabState = (tab: keyof typeof states) => useStore(states[tab]);
