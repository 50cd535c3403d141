/*
 * Draws a one-line field for a new name, with a button beside it once there is one. The caller
 * holds the text: what is typed goes out through `onChange`, cut to `longest`, and comes back as
 * `value`.
 */
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { cutText } from '#/shared/cutText';
import { written } from '#/shared/written';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  placeholder: string;
  value: string;
  longest: number;
  onChange: (text: string) => void;
  /** Only with a name. */
  onCreate: () => void;
  /**
   * Swaps the button's label for "…"; the button and the done key still call `onCreate`.
   */
  creating?: boolean;
}

/** Stands above the things one can choose from, and makes another one. */
export function NewNameField({ placeholder, value, longest, onChange, onCreate, creating = false }: Props) {
  const theme = useTheme();
  // One condition for the button and the done key. `onCreate` is given no text, so the caller
  // takes the name from its own `value`.
  const hasName = written(value) !== '';
  return (
    <View style={[styles.row, { backgroundColor: theme.group }]}>
      <Icon name="plus" size={20} color={theme.text2} />
      <TextInput
        accessibilityLabel={placeholder}
        placeholder={placeholder}
        placeholderTextColor={theme.text3}
        value={value}
        onChangeText={(text) => onChange(cutText(text, longest))}
        onSubmitEditing={() => hasName && onCreate()}
        returnKeyType="done"
        style={[styles.field, { color: theme.text }]}
      />
      {hasName && (
        <Touchable reach={8} onPress={onCreate}>
          <Text style={[styles.create, { color: theme.primary }]}>{creating ? '…' : 'Create'}</Text>
        </Touchable>
      )}
    </View>
  );
}

/**
 * `minWidth: 0` lets the field shrink, so that the button keeps its room in a narrow row.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 16,
    paddingHorizontal: 16,
    marginBottom: 10,
  },
  field: { flex: 1, minWidth: 0, fontSize: 15.5, paddingVertical: 14 },
  create: { fontSize: 15, fontWeight: '700' },
});
