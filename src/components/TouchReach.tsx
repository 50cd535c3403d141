import { View } from 'react-native';

/** Browsers know no `hitSlop`: inside a small button this takes the touches around it. */
export function TouchReach({ by }: { by: number }) {
  return <View style={{ position: 'absolute', top: -by, right: -by, bottom: -by, left: -by }} />;
}
