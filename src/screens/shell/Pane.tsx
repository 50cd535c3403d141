import { useRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { outOfReach } from '#/components/page/outOfReach';
import { FrozenTheme } from '#/components/theme';
import { useOnSwitch } from '#/components/useOnSwitch';
import { BackPlaceContext, useBackPlace } from '#/lib/backLayers';
import { LEVELS } from '#/lib/levels';
import { memo } from '#/lib/memo';
import type { Tab } from '#/lib/shellSlots';
import { focusIfLost } from '#/platform/focus';
import { useIsVisibleTab } from './visibleTab';

/** One tab. It keeps its screen, drawn or not; only the visible one takes touches and follows the theme. */
export function MainPane({ name, children }: { name: Tab; children: ReactNode }) {
  const active = useIsVisibleTab(name);
  // What is open in a hidden tab waits there: back closes nothing that isn't seen.
  const place = useBackPlace(active, LEVELS.ground);
  return (
    <Pane active={active}>
      <BackPlaceContext value={place}>
        <FrozenTheme frozen={!active}>{children}</FrozenTheme>
      </BackPlaceContext>
    </Pane>
  );
}

/** While hidden it never draws again, whatever its children are. */
const Pane = memo(
  function Pane({ active, children }: { active: boolean; children: ReactNode }) {
    const view = useRef<View>(null);
    // The button that was pressed may have been on the tab before.
    useOnSwitch(active, () => {
      if (active) focusIfLost(view.current);
    });
    return (
      <View
        ref={view}
        {...outOfReach(!active)}
        style={[StyleSheet.absoluteFill, active ? styles.shown : styles.hidden]}
      >
        {children}
      </View>
    );
  },
  (before, after) => !before.active && !after.active,
);

const styles = StyleSheet.create({
  shown: { opacity: 1, zIndex: 2, pointerEvents: 'auto' },
  hidden: { opacity: 0, zIndex: 1, pointerEvents: 'none' },
});
