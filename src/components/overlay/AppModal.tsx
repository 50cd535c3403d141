import {
  cloneElement,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  type ReactElement,
  type ReactNode,
} from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackPlaceContext, belongsTo, useLayerBack } from '#/lib/backLayers';
import { LEVELS } from '#/lib/levels';
import { isCall } from '#/lib/overlayCount';
import { giveMic } from '#/lib/voice/micLock';
import { focusWithin, keepFocus } from '#/platform/focus';
import { hideKeyboard } from '#/platform/keyboard';
import type { BackPlace } from '#/platform/backStack';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { DoubleTapShield } from './DoubleTapShield';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useCloseLayer } from '../page/openPages';
import { outOfReach } from '../page/outOfReach';
import { FixedTheme, useTheme, type ThemePalette } from '../theme';
import { HandBack } from './HandBack';
import { useOverlay, useOverlayId } from './OverlayHost';
import { useHandedBack } from './useHandedBack';

type LayerMotion = 'none' | 'slide' | 'fade';

export interface AppModalProps {
  visible: boolean;
  /** For screen readers, where no title stands in it. */
  label?: string;
  /** The caller draws its own ground or scrim. */
  transparent?: boolean;
  /** Leaves nothing in sight of what lies beneath: no video plays there, and no microphone is on. */
  hides?: boolean;
  animationType?: LayerMotion;
  /** The back button was pressed. The modal doesn't hide itself. */
  onRequestClose?: () => void;
  /** The content begins at the window's top edge, under the status bar. */
  statusBarTranslucent?: boolean;
  /** Lies above everything, also above what opens later, banners and toasts; nothing beneath can be reached. */
  wall?: boolean;
  /** The modal is part of no page: it stays when the user is led elsewhere. */
  stays?: boolean;
  /** The second tap of a double tap on what opened it means something here. */
  takesSecondTap?: boolean;
  /** Drawn in the overlay host: of React's contexts only the theme follows. */
  children: ReactNode;
}

/**
 * A layer over the whole app and over everything that opened before. Its content mounts after the owner's effects:
 * whatever needs a view inside belongs into a component inside.
 */
export function AppModal({
  visible,
  label,
  transparent = false,
  hides = !transparent,
  animationType = 'none',
  onRequestClose,
  statusBarTranslucent = false,
  wall = false,
  stays = wall,
  takesSecondTap = false,
  children,
}: AppModalProps) {
  const { top } = useSafeAreaInsets();
  const close = () => onRequestClose?.();
  const place = useLayerBack(visible, close, wall ? LEVELS.wall : LEVELS.layer);
  useCloseLayer(visible && !stays, close);
  // Before the content mounts: a field that it focuses keeps its keyboard.
  useLayoutEffect(() => {
    if (visible) hideKeyboard();
  }, [visible]);
  const hidesMic = visible && hides;
  useEffect(() => {
    if (hidesMic && !belongsTo(place, isCall)) giveMic();
  }, [hidesMic, place]);
  if (!visible) return null;
  return (
    <WindowLayer
      label={label}
      place={place}
      motion={animationType}
      opaque={!transparent}
      hides={hides}
      topSpace={statusBarTranslucent ? 0 : top}
      wall={wall}
      takesSecondTap={takesSecondTap}
    >
      {children}
    </WindowLayer>
  );
}

export interface PopupModalProps extends Partial<AppModalProps> {
  /** Taken for callers that ask for it; layers are always drawn by the graphics processor. */
  hardwareAccelerated?: boolean;
}

/** An `AppModal` for popups, which callers as a rule render only while they are up. */
export function PopupModal({ visible = true, transparent = true, children, ...rest }: PopupModalProps) {
  return (
    <AppModal {...rest} visible={visible} transparent={transparent} statusBarTranslucent>
      {children}
    </AppModal>
  );
}

interface WindowLayerProps {
  /** For screen readers, where no title stands in it. */
  label?: string;
  /** Of the owner's `useLayerBack`: what opens inside is closed before it. */
  place?: BackPlace;
  /** False while the content plays its closing animation: touches and the screen reader go to what lies beneath. */
  open?: boolean;
  /** Touches reach what lies beneath only when the layer is gone: whoever taps on and on presses nothing there. */
  solid?: boolean;
  motion?: LayerMotion;
  opaque?: boolean;
  hides?: boolean;
  topSpace?: number;
  wall?: boolean;
  takesSecondTap?: boolean;
  children: ReactNode;
}

/** Draws its children over the window for as long as it is mounted, and on until its own motion out has ended. */
export function WindowLayer({
  label = '',
  place,
  open = true,
  solid = false,
  motion = 'none',
  opaque = false,
  hides = false,
  topSpace = 0,
  wall = false,
  takesSecondTap = false,
  children,
}: WindowLayerProps) {
  const portal = useOverlay(wall ? 'wall' : 'layers');
  const id = useOverlayId();
  const palette = useTheme();
  const handBack = useHandedBack();
  const layer: ReactElement<LayerProps> = (
    <Layer
      {...{ label, open, solid, motion, opaque, topSpace, takesSecondTap, palette }}
      leaving={false}
      onGone={() => portal?.hide(id)}
    >
      <BackPlaceContext value={place ?? null}>
        <HandBack onError={handBack}>{children}</HandBack>
      </BackPlaceContext>
    </Layer>
  );

  // The button that opened it has the focus again afterwards.
  useLayoutEffect(() => (open ? keepFocus() : undefined), [open]);
  useLayoutEffect(() => portal?.show(id, layer, open ? (hides ? 'page' : 'sheet') : null));
  const leave = useEffectEvent(() => {
    if (motion === 'none') portal?.hide(id);
    else portal?.show(id, cloneElement(layer, { open: false, leaving: true }));
  });
  useLayoutEffect(() => () => leave(), []);

  return portal ? null : layer;
}

interface LayerProps extends Required<Omit<WindowLayerProps, 'place' | 'wall' | 'hides'>> {
  leaving: boolean;
  palette: ThemePalette;
  onGone: () => void;
}

function Layer({
  label,
  open,
  solid,
  leaving,
  motion,
  opaque,
  topSpace,
  takesSecondTap,
  palette,
  onGone,
  children,
}: LayerProps) {
  const { height } = useFrameSize();
  const presence = useAnimatedValue(motion === 'none' ? 1 : 0);
  const gone = useEffectEvent(onGone);
  const window = useRef<View>(null);
  useEffect(() => {
    if (open) focusWithin(window.current);
  }, [open]);

  useEffect(() => {
    const run = Animated.timing(presence, {
      toValue: leaving ? 0 : 1,
      duration: leaving ? 200 : 260,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    });
    run.start(({ finished }) => {
      if (finished && leaving) gone();
    });
  }, [leaving, presence]);

  const slide = presence.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  return (
    <FixedTheme palette={palette}>
      <Animated.View
        ref={window}
        role="dialog"
        aria-label={label || undefined}
        tabIndex={-1}
        aria-modal={open}
        {...outOfReach(!open && !solid)}
        aria-hidden={!open}
        style={[
          styles.layer,
          { paddingTop: topSpace, pointerEvents: open || solid ? 'auto' : 'none' },
          opaque && { backgroundColor: palette.bg },
          motion === 'fade' && { opacity: presence },
          motion === 'slide' && { transform: [{ translateY: slide }] },
        ]}
      >
        {children}
        {open && !takesSecondTap && <DoubleTapShield />}
        {!open && solid && <View style={styles.shield} />}
      </Animated.View>
    </FixedTheme>
  );
}

const styles = StyleSheet.create({
  layer: StyleSheet.absoluteFill,
  shield: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
});
