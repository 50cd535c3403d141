import { StyleSheet, TextInput, View, type StyleProp, type ViewStyle } from 'react-native';
import { Icon } from '../icons/Icon';
import { IconButton } from '../IconButton';
import { useTheme } from '../theme';

interface Props {
  value: string;
  placeholder: string;
  onChange: (text: string) => void;
  /** Absent where the field has no button for it. */
  onClear?: () => void;
  height?: number;
  fontSize?: number;
  style?: StyleProp<ViewStyle>;
}

export function SearchField({
  value,
  placeholder,
  onChange,
  onClear,
  height = 42,
  fontSize = 15,
  style,
}: Props) {
  const theme = useTheme();
  return (
    <View style={[styles.field, { height, borderRadius: height / 2, backgroundColor: theme.card }, style]}>
      <Icon name="search" size={16} color={theme.text3} strokeWidth={2} />
      <TextInput
        accessibilityLabel={placeholder}
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        placeholderTextColor={theme.text3}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        style={[styles.input, { color: theme.text, fontSize }]}
      />
      {value !== '' && onClear && (
        <IconButton
          icon="close"
          label="Clear search"
          size={30}
          iconSize={16}
          reach={7}
          color={theme.text2}
          onPress={onClear}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 14, paddingRight: 6 },
  input: { flex: 1, minWidth: 0, height: '100%', paddingVertical: 0 },
});
