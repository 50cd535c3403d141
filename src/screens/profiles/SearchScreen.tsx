import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { glassField } from '#/components/glass/colors';
import { Icon } from '#/components/icons/Icon';
import { Empty } from '#/components/page/Empty';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

/** The page of a search tab, which the tab bar doesn't have: only the gallery shows it, and it finds nobody. */
export function SearchScreen({ insetTop = 0 }: { insetTop?: number }) {
  const theme = useTheme();
  const [text, setText] = useState('');
  const [focused, setFocused] = useState(false);
  const field = useRef<TextInput>(null);
  const query = text.trim();
  function cancel() {
    setText('');
    // The press has taken the focus from the field.
    setTimeout(() => field.current?.focus(), 0);
  }
  return (
    <View style={[styles.page, { backgroundColor: theme.bg }]}>
      <View style={[styles.top, { paddingTop: insetTop + 8, borderColor: theme.hairline }]}>
        <View style={[glassField(theme), styles.field]}>
          <Icon name="search" size={17} color={theme.text3} />
          <TextInput
            ref={field}
            accessibilityLabel="Search people and topics"
            value={text}
            onChangeText={setText}
            onFocus={() => setFocused(true)}
            onBlur={() => setFocused(false)}
            autoCapitalize="none"
            placeholder="Search people and topics"
            placeholderTextColor={theme.text3}
            style={[styles.input, { color: theme.text }]}
          />
        </View>
        {focused && (
          <Touchable reach={8} onPressIn={cancel}>
            <Text style={[styles.cancel, { color: theme.text }]}>Cancel</Text>
          </Touchable>
        )}
      </View>
      <Empty>{query ? `No results for "${query}".` : 'Search for people by their username.'}</Empty>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  top: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingBottom: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  field: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, height: 42, paddingHorizontal: 12 },
  input: { flex: 1, minWidth: 0, height: '100%', fontSize: 15, paddingVertical: 0 },
  cancel: { fontSize: 15 },
});
