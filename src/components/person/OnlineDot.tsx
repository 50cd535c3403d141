import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

interface Props {
  size?: number;
  /** Of the ground around it, from which its edge sets it off. */
  edge: string;
  edgeWidth?: number;
  /** Where it lies on the face. */
  style: StyleProp<ViewStyle>;
}

/** Lies on the face of somebody who has the app open. */
export function OnlineDot({ size = 15, edge, edgeWidth = 2, style }: Props) {
  const shape = {
    width: size,
    height: size,
    borderRadius: size / 2,
    borderWidth: edgeWidth,
    borderColor: edge,
  };
  return <View style={[styles.dot, shape, style]} />;
}

const styles = StyleSheet.create({
  dot: { position: 'absolute', backgroundColor: '#22c55e' },
});
