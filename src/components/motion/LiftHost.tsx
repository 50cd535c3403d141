/*
 * Registers its view as a lift host and moves it by the shared lift values, weighted by the
 * sheet's height when there is one.
 */
import { useMemo, type ReactNode } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useStore } from '#/lib/store';
import { liftingSheet, liftScale, liftY, useLiftHost } from './cardLift';

/** What moves up with a card that a sheet below keeps in sight. */
export function LiftHost({ children }: { children: ReactNode }) {
  const host = useLiftHost();
  const sheet = useStore(liftingSheet);
  const transform = useMemo(() => {
    if (!sheet) return [{ translateY: liftY }, { scale: liftScale }];
    // Only the distance from 1 is weighted: a scale of 0.75 with the sheet half up gives 1 - 0.25
    // * 0.5 = 0.875.
    const shrunk = Animated.multiply(Animated.subtract(liftScale, 1), sheet);
    return [{ translateY: Animated.multiply(liftY, sheet) }, { scale: Animated.add(1, shrunk) }];
  }, [sheet]);
  return (
    <Animated.View ref={host} style={[styles.host, { transform }]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ host: { flex: 1, transformOrigin: 'top' } });
