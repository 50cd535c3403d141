import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** Room for the art of a profile ring, which stands out around the picture. */
export function ProfilePicture({ ringed, children }: { ringed: boolean; children: ReactNode }) {
  return <View style={ringed && styles.ringed}>{children}</View>;
}

const styles = StyleSheet.create({
  ringed: { marginLeft: 14, marginRight: 6, marginVertical: 6 },
});
