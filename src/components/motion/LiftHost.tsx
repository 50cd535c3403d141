import type { ReactNode } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { liftScale, liftY, useLiftHost } from './cardLift';

/** What moves up with a card that a sheet below keeps in sight. */
export function LiftHost({ children }: { children: ReactNode }) {
  const host = useLiftHost();
  return (
    <Animated.View
      ref={host}
      style={[styles.host, { transform: [{ translateY: liftY }, { scale: liftScale }] }]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ host: { flex: 1, transformOrigin: 'top' } });
