import { createContext, useContext, useEffect, useRef, useState, type ReactNode } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { createTapGate } from '#/lib/chat/tapGate';
import { Touchable, type TouchableProps } from '../Touchable';

type Tap = (action?: () => void) => void;

const TapGateContext = createContext<Tap | null>(null);

/** Around a message: a double tap likes it, and the taps of what lies inside wait for the second one. */
export function TapGate({ onDouble, children }: { onDouble: () => void; children: (tap: Tap) => ReactNode }) {
  const double = useRef(onDouble);
  useEffect(() => {
    double.current = onDouble;
  });
  const [gate] = useState(() => createTapGate(() => double.current()));
  useEffect(() => gate.end, [gate]);
  return <TapGateContext value={gate.tap}>{children(gate.tap)}</TapGateContext>;
}

/** A control inside a message. */
export function GatedPress({ onPress, ...rest }: TouchableProps) {
  const tap = useContext(TapGateContext);
  const press = (event: GestureResponderEvent) => onPress?.(event);
  return <Touchable {...rest} onPress={tap ? (event) => tap(() => press(event)) : press} />;
}
