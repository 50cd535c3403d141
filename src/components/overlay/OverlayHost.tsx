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
   * a known one keeps its place and its drawn instance. What covers keeps screen readers and keys from all beneath.
   */
  show(id: string, element: ReactElement, covers?: Cover): void;
  hide(id: string): void;
  has(id: string): boolean;
}

/**
 * From the lowest up: what opens, in the order of opening; what floats over it, such as banners; then the toasts;
 * and a wall that nothing gets past.
 */
const TIERS = ['layers', 'floating', 'wall'] as const;
export type OverlayTier = (typeof TIERS)[number];

/** A page leaves nothing in sight of what lies beneath it. */
export type Cover = 'sheet' | 'page' | null;

interface Entry {
  id: string;
  tier: OverlayTier;
  element: ReactElement;
  covers: Cover;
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

const CoverContext = createContext<Cover>(null);

/** Whether something else lies over the layer that the caller is drawn in. */
export const useCovered = (): boolean => useContext(CoverContext) !== null;

/** Whether nothing of that layer is in sight, for what goes on beneath a sheet alone, as a video does. */
export const useHidden = (): boolean => useContext(CoverContext) === 'page';

/** The caller's own key for the portal. */
export function useOverlayId(): string {
  return useId();
}

function createPortal(entries: Store<Entry[]>, tier: OverlayTier): OverlayPortal {
  const has = (id: string) => entries.get().some((entry) => entry.id === id);
  const height = (entry: Entry) => TIERS.indexOf(entry.tier);
  return {
    has,
    show(id, element, covers = null) {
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
  const cover = useStore(entries, coverOf);
  return (
    <View ref={setFrame} style={styles.app} collapsable={false} {...outOfReach(cover !== null)}>
      <CoverContext value={cover}>{children}</CoverContext>
    </View>
  );
}

function coverOf(above: readonly Entry[]): Cover {
  const covers = above.map((entry) => entry.covers);
  return covers.find((cover) => cover === 'page') ?? covers.find(Boolean) ?? null;
}

function Layers({ entries }: { entries: Store<Entry[]> }) {
  const held = useStore(entries);
  const layers = held.map(({ id, element }, index) => {
    const cover = coverOf(held.slice(index + 1));
    return (
      <View key={id} style={styles.layer} collapsable={false} {...outOfReach(cover !== null)}>
        <CoverContext value={cover}>{element}</CoverContext>
      </View>
    );
  });
  const walls = held.filter(({ tier }) => tier === 'wall').length;
  return [...layers.slice(0, layers.length - walls), TOAST, ...layers.slice(layers.length - walls)];
}

const TOAST = <Toast key="toast" />;

const styles = StyleSheet.create({
  app: { flex: 1, ...clipped },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', ...clipped },
});
