/*
 * Draws avatars in a range of looks at two sizes, and a long list of people for judging how it
 * scrolls. The size samples come from one factory that puts the same looks and a group avatar in
 * both themes. The list is built once, outside the component, so rendering again doesn't make new
 * data.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Avatar, type AvatarProps } from '#/components/person/Avatar';
import { GroupAvatar } from '#/components/person/GroupAvatar';
import { PullRope } from '#/components/feed/PullRope';
import { RING_ART } from '#/components/rings/art';
import { useTheme } from '#/components/theme';
import { BothThemes } from '../BothThemes';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

/**
 * The empty entry shows an avatar given nothing but a size. Index keys will do, as this list never
 * changes order.
 */
const looks: AvatarProps[] = [
  {},
  { uri: PHOTO },
  { avatarKind: 'builtin', avatarRef: 'v27' },
  { uri: PHOTO, ring: 'vines' },
  { ring: 'crown' },
];

/**
 * Spacing follows the size: 72 gives a gap of 36 and a padding of 18, 40 gives 20 and 10.
 */
function people(size: number) {
  return function People() {
    return (
      <BothThemes>
        <View style={[styles.row, { gap: size / 2, padding: size / 4 }]}>
          {looks.map((look, index) => (
            <Avatar key={index} {...look} size={size} />
          ))}
          <GroupAvatar size={size} />
        </View>
      </BothThemes>
    );
  };
}

/**
 * The closing null puts one person without a ring in each round of the rings.
 */
const rings = [...RING_ART.keys(), null];
const crowd = Array.from({ length: 200 }, (_, index) => ({
  key: String(index),
  ring: rings[index % rings.length],
  avatarRef: `v${(index % 30) + 1}`,
}));

/** Long enough to see whether it scrolls smoothly. */
function Crowd() {
  // The list gets a fixed height of 700, because without a bound it would have nothing to scroll
  // within. It paints the background itself from the theme around it.
  const { text, bg } = useTheme();
  return (
    <View style={{ height: 700, backgroundColor: bg }}>
      <PullRope
        data={crowd}
        renderItem={({ item }) => (
          <View style={styles.person}>
            <Avatar avatarKind="builtin" avatarRef={item.avatarRef} ring={item.ring} size={52} />
            <Text style={{ color: text }}>{item.ring ?? 'no ring'}</Text>
          </View>
        )}
      />
    </View>
  );
}

export const page: GalleryPage = {
  title: 'avatars',
  items: [
    { name: 'large', draw: people(72) },
    { name: 'in lists', draw: people(40) },
    { name: 'two hundred people', draw: Crowd },
  ],
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  person: { height: 84, paddingHorizontal: 24, flexDirection: 'row', alignItems: 'center', gap: 24 },
});
