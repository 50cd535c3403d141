import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { profileAddress } from '#/config';
import { share } from '#/platform/share';
import { CardButton, PopupCard } from './PopupCard';

interface Props {
  open: boolean;
  username: string;
  onClose: () => void;
}

/** The link to a profile, to be copied by hand. */
export function LinkPopup({ open, username, onClose }: Props) {
  const theme = useTheme();
  const link = profileAddress(username);
  function pass() {
    onClose();
    share({ message: link }).catch(() => undefined);
  }
  return (
    <PopupCard open={open} title="Profile link" onClose={onClose}>
      <Text selectable style={[styles.link, { color: theme.text, backgroundColor: theme.group }]}>
        {link}
      </Text>
      <Text style={[styles.hint, { color: theme.text2 }]}>Press and hold the link to copy it.</Text>
      <View style={styles.buttons}>
        <CardButton title="Share link" look="primary" onPress={pass} />
      </View>
    </PopupCard>
  );
}

const styles = StyleSheet.create({
  link: { fontSize: 14.5, lineHeight: 20, borderRadius: 12, padding: 12, overflow: 'hidden' },
  hint: { fontSize: 13 },
  buttons: { flexDirection: 'row' },
});
