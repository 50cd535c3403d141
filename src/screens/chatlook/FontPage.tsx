import { useState } from 'react';
import { FlatList, StyleSheet, Text } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { CHAT_FONTS, useChatFontStyle, type ChatFont } from '#/lib/chat/chatFonts';
import { memo } from '#/lib/memo';
import { useFrameSize } from '#/platform/window';

interface Props {
  selected: string;
  /** All fonts have been loaded once: their names stand in them. */
  ready: boolean;
  onPick: (id: string) => void;
}

export function FontPage({ selected, ready, onPick }: Props) {
  const theme = useTheme();
  const width = Math.floor((useFrameSize().width - 44) / 2);
  return (
    <FlatList
      accessibilityRole="radiogroup"
      accessibilityLabel="Font"
      data={CHAT_FONTS}
      keyExtractor={({ id }) => id}
      numColumns={2}
      showsVerticalScrollIndicator={false}
      columnWrapperStyle={styles.line}
      contentContainerStyle={styles.grid}
      ListHeaderComponent={
        <Text style={[styles.header, { color: theme.text2 }]}>
          {"Pick a font for this chat. You'll both see it."}
        </Text>
      }
      renderItem={({ item }) => (
        <FontCard font={item} width={width} ready={ready} selected={item.id === selected} onPick={onPick} />
      )}
    />
  );
}

interface CardProps {
  font: ChatFont;
  width: number;
  ready: boolean;
  selected: boolean;
  onPick: (id: string) => void;
}

const SMALLEST = 10;

/** Its name is made smaller until one line holds it. */
const FontCard = memo(function FontCard({ font, width, ready, selected, onPick }: CardProps) {
  const theme = useTheme();
  const own = useChatFontStyle(ready ? font.id : 'default');
  const [fontSize, setFontSize] = useState(Math.min(22, font.size + 5));
  const shrink = (height: number) => {
    if (height > 2 * fontSize) setFontSize((now) => Math.max(SMALLEST, now - 1));
  };
  const face = own ? { fontFamily: own.fontFamily, fontWeight: 'normal' as const } : styles.plain;
  return (
    <Touchable
      accessibilityRole="radio"
      aria-checked={selected}
      label={font.name}
      onPress={() => onPick(font.id)}
      style={[
        styles.card,
        { width, backgroundColor: theme.card, borderColor: selected ? theme.primary : theme.hairline },
      ]}
    >
      <Text
        onLayout={({ nativeEvent }) => shrink(nativeEvent.layout.height)}
        style={[styles.name, { color: theme.text, fontSize, lineHeight: 1.5 * fontSize }, face]}
      >
        {font.name}
      </Text>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  grid: { paddingHorizontal: 16, paddingTop: 14, paddingBottom: 20, rowGap: 12 },
  line: { columnGap: 12 },
  header: { fontSize: 13.5, marginBottom: 2 },
  card: {
    height: 76,
    borderRadius: 16,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
  },
  name: { textAlign: 'center' },
  plain: { fontWeight: '500' },
});
