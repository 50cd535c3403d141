import { createContext, useContext, useId, useState, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { createStore, useStore, type Store } from '#/lib/store';
import { clipped } from '#/platform/clip';
import { setFrame } from '../measure';
import { outOfReach } from '../page/outOfReach';
import { Toast } from './Toast';

/** Draws elements above the whole app. React contexts don't follow them there: give what they need by props. */
export interface OverlayPortal {
  /**
   * To be called after every render of the owner, before the frame is drawn. A new id comes on top of all others,
   * a known one keeps its place and its drawn instance. `covers` keeps screen readers and keys from all beneath.
   */
  show(id: string, element: ReactElement, covers?: boolean): void;
  hide(id: string): void;
  has(id: string): boolean;
}

interface Entry {
  id: string;
  element: ReactElement;
  covers: boolean;
}

const PortalContext = createContext<OverlayPortal | null>(null);
const TopContext = createContext<OverlayPortal | null>(null);

/** Once around the app. Whatever opens is one of its layers, in the order of opening; banners and toasts are above them all. */
export function OverlayHost({ children }: { children: ReactNode }) {
  const [entries] = useState(() => createStore<Entry[]>([]));
  const [portal] = useState(() => createPortal(entries));
  const [topEntries] = useState(() => createStore<Entry[]>([]));
  const [top] = useState(() => createPortal(topEntries));
  return (
    <PortalContext.Provider value={portal}>
      <TopContext.Provider value={top}>
        <App entries={entries}>{children}</App>
        <Layers entries={entries} />
        <Layers entries={topEntries} />
        <Toast />
      </TopContext.Provider>
    </PortalContext.Provider>
  );
}

/** The portal of the host around the caller; null without one. */
export function useOverlay(): OverlayPortal | null {
  return useContext(PortalContext);
}

/** Its layers stay above those of the other portal, also above what opens later. */
export function useTopOverlay(): OverlayPortal | null {
  return useContext(TopContext);
}

/** The caller's own key for the portal. */
export function useOverlayId(): string {
  return useId();
}

function createPortal(entries: Store<Entry[]>): OverlayPortal {
  const has = (id: string) => entries.get().some((entry) => entry.id === id);
  return {
    has,
    show(id, element, covers = false) {
      const next = { id, element, covers };
      entries.set((held) =>
        has(id) ? held.map((entry) => (entry.id === id ? next : entry)) : [...held, next],
      );
    },
    hide(id) {
      if (has(id)) entries.set((held) => held.filter((entry) => entry.id !== id));
    },
  };
}

// The app and each layer stand in a view of their own, so that stacking orders inside never reach beyond it.

function App({ entries, children }: { entries: Store<Entry[]>; children: ReactNode }) {
  const covered = useStore(entries, (held) => held.some((entry) => entry.covers));
  return (
    <View ref={setFrame} style={styles.app} collapsable={false} {...outOfReach(covered)}>
      {children}
    </View>
  );
}

function Layers({ entries }: { entries: Store<Entry[]> }) {
  const held = useStore(entries);
  const top = held.findLastIndex((entry) => entry.covers);
  return held.map(({ id, element }, index) => (
    <View key={id} style={styles.layer} collapsable={false} {...outOfReach(index < top)}>
      {element}
    </View>
  ));
}

const styles = StyleSheet.create({
  app: { flex: 1, ...clipped },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', ...clipped },
});
