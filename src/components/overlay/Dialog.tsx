import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { fadeDown } from '#/platform/clip';
import { useTheme } from '../theme';
import { type AppModalProps, PopupModal } from './AppModal';
import { Backdrop } from './Backdrop';
import { Touchable } from '../Touchable';

export interface DialogButton {
  text: string;
  look: 'neutral' | 'primary' | 'destructive';
  onPress: () => void;
}

interface Props extends Pick<AppModalProps, 'stays'> {
  title: string;
  message: string;
  buttons: DialogButton[];
  maxWidth: number;
  /** The backdrop or the back button was pressed. */
  onClose: () => void;
}

/** A question in the middle of the window; two buttons stand side by side, more below each other. */
export function Dialog({ title, message, buttons, maxWidth, stays, onClose }: Props) {
  const theme = useTheme();
  const border = theme.isDark ? 'rgba(255,255,255,0.12)' : 'rgba(0,0,0,0.05)';
  return (
    <PopupModal animationType="fade" stays={stays} onRequestClose={onClose}>
      <View
        style={[styles.window, { backgroundColor: theme.isDark ? 'rgba(0,0,0,0.55)' : 'rgba(0,0,0,0.32)' }]}
      >
        <Backdrop onPress={onClose} />
        <View style={[styles.card, { maxWidth, backgroundColor: theme.sheet, borderColor: border }]}>
          {!!(title || message) && (
            <ScrollView
              bounces={false}
              fadingEdgeLength={18}
              style={[styles.scroll, fadeDown]}
              contentContainerStyle={styles.texts}
            >
              {!!title && (
                <Text
                  accessibilityRole="header"
                  style={[styles.title, { color: theme.text, marginBottom: message ? 8 : 0 }]}
                >
                  {title}
                </Text>
              )}
              {!!message && <Text style={[styles.message, { color: theme.text2 }]}>{message}</Text>}
            </ScrollView>
          )}
          <View
            style={[
              styles.buttons,
              !(title || message) && styles.buttonsAlone,
              buttons.length < 3 && styles.inRow,
            ]}
          >
            {buttons.map((button, index) => (
              <Button key={index} {...button} shares={buttons.length < 3} />
            ))}
          </View>
        </View>
      </View>
    </PopupModal>
  );
}

function Button({ text, look, onPress, shares }: DialogButton & { shares: boolean }) {
  const theme = useTheme();
  const neutral = look === 'neutral';
  const color = look === 'destructive' ? theme.notify : theme.primary;
  return (
    <Touchable
      givesWay
      onPress={onPress}
      pressedOpacity={neutral ? 1 : 0.8}
      style={({ pressed }) => [
        styles.button,
        shares && styles.share,
        { backgroundColor: !neutral ? color : pressed ? theme.fillPress : theme.group },
      ]}
    >
      <Text style={[styles.label, { color: neutral ? theme.text : '#ffffff' }]}>{text}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32 },
  card: {
    width: '100%',
    flexShrink: 1,
    borderRadius: 30,
    borderWidth: StyleSheet.hairlineWidth,
    overflow: 'hidden',
  },
  // A long text or large letters never push the buttons out of the window.
  scroll: { flexGrow: 0, flexShrink: 1 },
  texts: { paddingHorizontal: 22, paddingTop: 24, paddingBottom: 12 },
  title: { fontSize: 16.5, fontWeight: '600', textAlign: 'center' },
  message: { fontSize: 13.5, lineHeight: 19, textAlign: 'center' },
  buttons: { gap: 10, paddingHorizontal: 14, paddingTop: 6, paddingBottom: 14 },
  buttonsAlone: { paddingTop: 14 },
  inRow: { flexDirection: 'row' },
  button: { paddingVertical: 12, paddingHorizontal: 8, borderRadius: 999, alignItems: 'center' },
  share: { flex: 1 },
  label: { fontSize: 15, fontWeight: '600', textAlign: 'center' },
});
