import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAnnounced, useRoomBelowToasts, useToast } from '#/lib/toastBus';
import { NATIVE } from '#/platform/motion';
import { useKeyboardHeight } from '../page/keyboard';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';

/** Draws the current toast, and tells what is announced. It never takes touches. */
export function Toast() {
  const toast = useToast();
  const { isDark } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const buttons = useRoomBelowToasts();
  const [shown, setShown] = useState(toast);
  if (toast && toast !== shown) setShown(toast);
  const drop = useAnimatedValue(40);
  const opacity = useAnimatedValue(0);

  useEffect(() => {
    const fade = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: 160, useNativeDriver: NATIVE });
    if (!toast) {
      fade(0).start(({ finished }) => finished && setShown(null));
      return;
    }
    drop.setValue(16);
    opacity.setValue(0);
    const rise = Animated.spring(drop, { toValue: 0, friction: 8, tension: 90, useNativeDriver: NATIVE });
    Animated.parallel([rise, fade(1)]).start();
  }, [toast, drop, opacity]);

  const warns = shown?.kind === 'warn';
  const titled = !!shown?.title;
  const badge = warns || titled;
  const edge = keyboard > 0 ? keyboard + bottom + 16 : Math.max(Math.max(bottom, 12) + 78, buttons + 12);
  return (
    <>
      <Announcement />
      <View aria-live="polite" style={[styles.row, { bottom: edge }]}>
        {shown && (
          <Animated.View
            style={[
              styles.pill,
              badge && styles.pillWithBadge,
              { backgroundColor: isDark ? 'rgba(38,38,42,0.98)' : 'rgba(22,22,26,0.96)' },
              { opacity, transform: [{ translateY: drop }] },
            ]}
          >
            {badge && (
              <View style={[styles.badge, warns && styles.badgeWarns]}>
                <Text style={[styles.sign, warns && styles.signWarns]}>{warns ? '!' : '✓'}</Text>
              </View>
            )}
            <View style={styles.texts}>
              {titled && <Text style={styles.title}>{shown.title}</Text>}
              <Text style={titled ? styles.textBelowTitle : styles.text}>{shown.text}</Text>
            </View>
          </Animated.View>
        )}
      </View>
    </>
  );
}

/** What only screen readers are told. */
function Announcement() {
  return (
    <Text accessibilityLiveRegion="polite" style={styles.heard}>
      {useAnnounced()}
    </Text>
  );
}

const styles = StyleSheet.create({
  heard: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', color: 'transparent' },
  row: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    maxWidth: '90%',
    paddingHorizontal: 18,
    paddingVertical: 11,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.1)',
    shadowColor: '#000000',
    shadowOpacity: 0.35,
    shadowRadius: 14,
    shadowOffset: { width: 0, height: 6 },
    elevation: 10,
  },
  pillWithBadge: { paddingLeft: 12, paddingVertical: 12 },
  badge: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  badgeWarns: { backgroundColor: 'rgba(255,122,77,0.2)' },
  sign: { color: '#ffffff', fontSize: 18, fontWeight: '900', marginTop: -1 },
  signWarns: { color: '#ff9a5c' },
  texts: { flexShrink: 1 },
  title: { color: '#ffffff', fontSize: 14.5, fontWeight: '800', marginBottom: 1 },
  text: { color: '#ffffff', fontSize: 13.5, fontWeight: '600', textAlign: 'center' },
  textBelowTitle: { color: 'rgba(255,255,255,0.72)', fontSize: 13, fontWeight: '500', textAlign: 'left' },
});
