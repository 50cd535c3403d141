import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PopupModal } from '#/components/overlay/AppModal';
import { Backdrop } from '#/components/overlay/Backdrop';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

interface Props {
  open: boolean;
  title: string;
  onClose: () => void;
  /** Its state begins anew at each opening. */
  children: ReactNode;
}

/** A small form in the middle of the window. */
export function PopupCard({ open, title, onClose, children }: Props) {
  return (
    open && (
      <PopupModal animationType="fade" onRequestClose={onClose}>
        <Window title={title} onClose={onClose}>
          {children}
        </Window>
      </PopupModal>
    )
  );
}

function Window({ title, onClose, children }: Omit<Props, 'open'>) {
  const theme = useTheme();
  const paddingBottom = 24 + useKeyboardHeight();
  return (
    <View style={[styles.window, { paddingBottom }]}>
      <Backdrop onPress={onClose} />
      <View style={[styles.card, { backgroundColor: theme.sheet }]}>
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          {title}
        </Text>
        {children}
      </View>
    </View>
  );
}

interface ButtonProps {
  title: string;
  look?: 'plain' | 'primary' | 'danger';
  disabled?: boolean;
  onPress: () => void;
}

export function CardButton({ title, look = 'plain', disabled = false, onPress }: ButtonProps) {
  const theme = useTheme();
  const color = { plain: theme.text, primary: '#ffffff', danger: theme.notify }[look];
  return (
    <Touchable
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.button,
        { backgroundColor: look === 'primary' ? theme.primary : theme.group },
        disabled && styles.off,
      ]}
    >
      <Text style={[styles.buttonText, { color }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  window: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 24,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  card: { width: '100%', maxWidth: 340, borderRadius: 22, padding: 18, gap: 12 },
  title: { fontSize: 17, fontWeight: '700' },
  button: {
    flex: 1,
    minHeight: 44,
    borderRadius: 12,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  off: { opacity: 0.45 },
  buttonText: { fontSize: 15, fontWeight: '600' },
});
