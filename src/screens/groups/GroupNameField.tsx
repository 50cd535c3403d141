import { StyleSheet, TextInput, type TextStyle } from 'react-native';
import { useTheme } from '#/components/theme';
import { GROWING } from '#/platform/textField';
import { cutText } from '#/shared/cutText';

interface Props {
  value: string;
  onChange: (name: string) => void;
  onSubmit?: () => void;
  placeholder?: string;
  style: TextStyle;
}

const LONGEST = 40;

/** A long name takes a second line: all of it is seen. */
export function GroupNameField({ value, onChange, onSubmit, placeholder, style }: Props) {
  const theme = useTheme();
  return (
    <TextInput
      accessibilityLabel="Group name"
      placeholder={placeholder}
      placeholderTextColor={theme.text3}
      value={value}
      onChangeText={(text) => onChange(cutText(text.replace(/\s*\n\s*/g, ' '), LONGEST))}
      multiline
      blurOnSubmit
      onSubmitEditing={onSubmit}
      returnKeyType="done"
      style={[styles.field, GROWING, { color: theme.text, borderBottomColor: theme.hairline }, style]}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    width: '80%',
    textAlign: 'center',
    borderBottomWidth: 1,
    paddingHorizontal: 4,
    paddingVertical: 7,
  },
});
