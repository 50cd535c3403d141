/*
 * Draws the thirty built-in faces in a wrapping row at three sizes, using one factory for all of
 * them.
 */
import { StyleSheet, Text, View } from 'react-native';
import { BuiltinAvatarFace } from '#/components/faces/BuiltinAvatarFace';
import type { GalleryPage } from '../types';

/**
 * Numbers are padded to two digits: index 0 gives v01, index 9 gives v10 and index 29 gives v30.
 */
const ids = Array.from({ length: 30 }, (_, index) => `v${String(index + 1).padStart(2, '0')}`);

/**
 * Ids are written under faces larger than 40, so at 104 and 50 but not at 26.
 */
function faces(size: number) {
  return function Faces() {
    return (
      <View style={styles.row}>
        {ids.map((id) => (
          <View key={id} style={styles.cell}>
            <BuiltinAvatarFace id={id} size={size} />
            {size > 40 && <Text style={styles.id}>{id}</Text>}
          </View>
        ))}
      </View>
    );
  };
}

export const page: GalleryPage = {
  title: 'faces',
  items: [
    { name: 'large', draw: faces(104) },
    { name: 'as picked', draw: faces(50) },
    { name: 'small', draw: faces(26) },
  ],
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  cell: { alignItems: 'center' },
  id: { fontSize: 11, color: '#888888' },
});
