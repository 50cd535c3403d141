/*
 * Shows two buttons side by side, each of which gets one photo, and hands the result to the
 * parent. A press sends the picker of its SOURCES entry through choose, which answers by onPicked
 * or onError. No photo and no message is kept here: the parent holds both.
 */
import { StyleSheet, Text, View } from 'react-native';
import { errorText } from '#/lib/errorText';
import { pickAvatarFromGallery, takeAvatarPhoto, type PickedAsset } from '#/lib/pictures/pickImage';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  disabled: boolean;
  onPicked: (photo: PickedAsset) => void;
  /** "" when another try begins. */
  onError: (text: string) => void;
}

/**
 * The titles also serve as React keys for the buttons, so no two may be alike.
 */
const SOURCES = [
  { title: 'Take photo', icon: 'camera', pick: takeAvatarPhoto },
  { title: 'From gallery', icon: 'image', pick: pickAvatarFromGallery },
] as const;

/** A photo of one's own, cut to a circle. */
export function PhotoButtons({ disabled, onPicked, onError }: Props) {
  const theme = useTheme();
  async function choose(pick: () => Promise<PickedAsset | null>) {
    // This comes before the wait, so an old message is gone while the picker is open.
    onError('');
    try {
      const photo = await pick();
      // Null ends the try quietly: onPicked isn't called, and the message stays cleared.
      if (photo) onPicked(photo);
    } catch (failure) {
      // As onPicked runs inside the try, what it throws at once is told here too.
      onError(errorText(failure, "Couldn't open that — try again"));
    }
  }
  return (
    <View style={styles.row}>
      {SOURCES.map(({ title, icon, pick }) => (
        <Touchable
          key={title}
          once
          disabled={disabled}
          onPress={() => void choose(pick)}
          style={[styles.button, { backgroundColor: theme.fill, borderColor: theme.hairline }]}
        >
          <Icon name={icon} size={18} color={theme.text} />
          <Text style={[styles.text, { color: theme.text }]}>{title}</Text>
        </Touchable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, marginTop: 14, marginBottom: 16 },
  button: {
    flex: 1,
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 12,
    borderWidth: 1,
  },
  text: { fontSize: 14, fontWeight: '600' },
});
