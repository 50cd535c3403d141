import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';

/** In the lower left corner of a Moment's picture. */
export function ViewsBadge({ text }: { text: string }) {
  return (
    <View style={styles.views}>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/** In the lower right corner of its video; beside what is tapped, not inside it. */
export function SoundSwitch({ muted, onPress }: { muted: boolean; onPress: () => void }) {
  return (
    <IconButton
      icon={muted ? 'volume-off' : 'volume'}
      label={muted ? 'Turn the sound on' : 'Turn the sound off'}
      size={30}
      iconSize={15}
      reach={8}
      color="#ffffff"
      ground="rgba(0,0,0,0.5)"
      onPress={onPress}
      style={styles.sound}
    />
  );
}

const styles = StyleSheet.create({
  views: {
    position: 'absolute',
    left: 10,
    bottom: 10,
    borderRadius: 11,
    paddingHorizontal: 8,
    paddingVertical: 3,
    backgroundColor: 'rgba(0,0,0,0.38)',
    pointerEvents: 'none',
  },
  text: { color: '#ffffff', fontSize: 13, fontWeight: '600' },
  sound: { position: 'absolute', right: 10, bottom: 10 },
});
