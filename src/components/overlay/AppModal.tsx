import {
  cloneElement,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  type ReactElement,
  type ReactNode,
} from 'react';
import { Animated, Easing, StyleSheet, type View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useBack } from '#/lib/backLayers';
import { focusWithin, keepFocus } from '#/platform/focus';
import { hideKeyboard } from '#/platform/keyboard';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { DoubleTapShield } from './DoubleTapShield';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { outOfReach } from '../page/outOfReach';
import { FixedTheme, useTheme, type ThemePalette } from '../theme';
import { useOverlay, useOverlayId } from './OverlayHost';

type LayerMotion = 'none' | 'slide' | 'fade';

export interface AppModalProps {
  visible: boolean;
  /** Leaves in sight what lies beneath; the caller draws its own scrim. */
  transparent?: boolean;
  animationType?: LayerMotion;
  /** The back button was pressed. The modal doesn't hide itself. */
  onRequestClose?: () => void;
  /** The content begins at the window's top edge, under the status bar. */
  statusBarTranslucent?: boolean;
  /** Drawn in the overlay host: of React's contexts only the theme follows. */
  children: ReactNode;
}

/** A layer over the whole app and over everything that opened before. */
export function AppModal({
  visible,
  transparent = false,
  animationType = 'none',
  onRequestClose,
  statusBarTranslucent = false,
  children,
}: AppModalProps) {
  const { top } = useSafeAreaInsets();
  useBack(visible, () => onRequestClose?.());
  // Before the content is there: what it focuses keeps its keyboard.
  useLayoutEffect(() => {
    if (visible) hideKeyboard();
  }, [visible]);
  if (!visible) return null;
  return (
    <WindowLayer motion={animationType} opaque={!transparent} topSpace={statusBarTranslucent ? 0 : top}>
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
  /** False while the content plays its closing animation: touches and the screen reader go to what lies beneath. */
  open?: boolean;
  motion?: LayerMotion;
  opaque?: boolean;
  topSpace?: number;
  children: ReactNode;
}

/** Draws its children over the window for as long as it is mounted, and on until its own motion out has ended. */
export function WindowLayer({
  open = true,
  motion = 'none',
  opaque = false,
  topSpace = 0,
  children,
}: WindowLayerProps) {
  const portal = useOverlay();
  const id = useOverlayId();
  const palette = useTheme();
  const layer: ReactElement<LayerProps> = (
    <Layer {...{ open, motion, opaque, topSpace, palette }} leaving={false} onGone={() => portal?.hide(id)}>
      {children}
    </Layer>
  );

  // The button that opened it has the focus again afterwards.
  useLayoutEffect(() => (open ? keepFocus() : undefined), [open]);
  useLayoutEffect(() => portal?.show(id, layer, open));
  const leave = useEffectEvent(() => {
    if (motion === 'none') portal?.hide(id);
    else portal?.show(id, cloneElement(layer, { open: false, leaving: true }));
  });
  useLayoutEffect(() => () => leave(), []);

  return portal ? null : layer;
}

interface LayerProps extends Required<WindowLayerProps> {
  leaving: boolean;
  palette: ThemePalette;
  onGone: () => void;
}

function Layer({ open, leaving, motion, opaque, topSpace, palette, onGone, children }: LayerProps) {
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
        tabIndex={-1}
        aria-modal={open}
        {...outOfReach(!open)}
        style={[
          styles.layer,
          { paddingTop: topSpace, pointerEvents: open ? 'auto' : 'none' },
          opaque && { backgroundColor: palette.bg },
          motion === 'fade' && { opacity: presence },
          motion === 'slide' && { transform: [{ translateY: slide }] },
        ]}
      >
        {children}
        {open && <DoubleTapShield />}
      </Animated.View>
    </FixedTheme>
  );
}

const styles = StyleSheet.create({
  layer: StyleSheet.absoluteFill,
});
