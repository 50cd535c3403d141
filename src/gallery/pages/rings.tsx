/*
 * Shows an avatar in each ring of RING_ART, inside BothThemes, at three sizes. A factory builds
 * one component per size, so the gallery items share a single grid.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Avatar } from '#/components/person/Avatar';
import { RING_ART } from '#/components/rings/art';
import { BothThemes } from '../BothThemes';
import type { GalleryPage } from '../types';

function rings(size: number) {
  return function Rings() {
    // The gap is 0.6 of the size: 60 for the large avatars, 26.4 for those of 44. Names need a
    // size above 80, so just the large item has them.
    return (
      <BothThemes>
        <View style={[styles.row, { gap: size * 0.6 }]}>
          {[...RING_ART.keys()].map((ring, index) => (
            <View key={ring} style={styles.cell}>
              <Avatar ring={ring} size={size} avatarKind="builtin" avatarRef={`v${index * 3 + 1}`} />
              {size > 80 && <Text style={styles.name}>{ring}</Text>}
            </View>
          ))}
        </View>
      </BothThemes>
    );
  };
}

export const page: GalleryPage = {
  title: 'rings',
  items: [
    { name: 'large', draw: rings(100) },
    { name: 'in lists', draw: rings(44) },
    { name: 'small, core layers only', draw: rings(32) },
  ],
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', padding: 24, justifyContent: 'center' },
  cell: { alignItems: 'center', gap: 26 },
  name: { fontSize: 12, color: '#888888' },
});
