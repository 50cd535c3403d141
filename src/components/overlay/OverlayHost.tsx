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

/**
 * From the lowest up: what opens, in the order of opening; what floats over it, such as banners; then the toasts;
 * and a wall that nothing gets past.
 */
const TIERS = ['layers', 'floating', 'wall'] as const;
export type OverlayTier = (typeof TIERS)[number];

interface Entry {
  id: string;
  tier: OverlayTier;
  element: ReactElement;
  covers: boolean;
}

const PortalContext = createContext<Record<OverlayTier, OverlayPortal> | null>(null);

/** Once around the app. Whatever opens is one of its layers. */
export function OverlayHost({ children }: { children: ReactNode }) {
  const [entries] = useState(() => createStore<Entry[]>([]));
  const [portals] = useState(() => ({
    layers: createPortal(entries, 'layers'),
    floating: createPortal(entries, 'floating'),
    wall: createPortal(entries, 'wall'),
  }));
  return (
    <PortalContext value={portals}>
      <App entries={entries}>{children}</App>
      <Layers entries={entries} />
    </PortalContext>
  );
}

/** The portal of the host around the caller; null without one. */
export function useOverlay(tier: OverlayTier = 'layers'): OverlayPortal | null {
  return useContext(PortalContext)?.[tier] ?? null;
}

const LayerCoveredContext = createContext(false);

/** Whether something else lies over the layer that the caller is drawn in. */
export function useCovered(): boolean {
  return useContext(LayerCoveredContext);
}

/** The caller's own key for the portal. */
export function useOverlayId(): string {
  return useId();
}

function createPortal(entries: Store<Entry[]>, tier: OverlayTier): OverlayPortal {
  const has = (id: string) => entries.get().some((entry) => entry.id === id);
  const height = (entry: Entry) => TIERS.indexOf(entry.tier);
  return {
    has,
    show(id, element, covers = false) {
      const next = { id, tier, element, covers };
      entries.set((held) =>
        has(id)
          ? held.map((entry) => (entry.id === id ? next : entry))
          : [...held, next].sort((a, b) => height(a) - height(b)),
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
      <LayerCoveredContext value={covered}>{children}</LayerCoveredContext>
    </View>
  );
}

function Layers({ entries }: { entries: Store<Entry[]> }) {
  const held = useStore(entries);
  const top = held.findLastIndex((entry) => entry.covers);
  const layers = held.map(({ id, element }, index) => (
    <View key={id} style={styles.layer} collapsable={false} {...outOfReach(index < top)}>
      <LayerCoveredContext value={index < top}>{element}</LayerCoveredContext>
    </View>
  ));
  const walls = held.filter(({ tier }) => tier === 'wall').length;
  return [...layers.slice(0, layers.length - walls), TOAST, ...layers.slice(layers.length - walls)];
}

const TOAST = <Toast key="toast" />;

const styles = StyleSheet.create({
  app: { flex: 1, ...clipped },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', ...clipped },
});
