import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

interface Props {
  label: string;
  /** The whole box is one button. */
  onPress?: () => void;
  chevron?: boolean;
  disabled?: boolean;
  children: ReactNode;
}

export function FieldBox({ label, onPress, chevron = false, disabled = false, children }: Props) {
  const theme = useTheme();
  const look = [styles.box, { backgroundColor: theme.card, borderColor: theme.hairline }];
  const content = (
    <>
      <View style={styles.content}>
        <Text style={[styles.label, { color: theme.text3 }]}>{label}</Text>
        {children}
      </View>
      {chevron && <Icon name="chevron-right" size={18} color={theme.text3} />}
    </>
  );
  if (onPress && !disabled) {
    return (
      <Touchable onPress={onPress} style={look}>
        {content}
      </Touchable>
    );
  }
  return <View style={[look, disabled && styles.off]}>{content}</View>;
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 14,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  content: { flex: 1, gap: 4 },
  label: { fontSize: 12.5 },
  off: { opacity: 0.45, pointerEvents: 'none' },
});
