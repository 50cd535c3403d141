import { LinearGradient } from 'expo-linear-gradient';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { ChatPhotoBg } from '#/components/chat/ChatPhotoBg';
import { Icon } from '#/components/icons/Icon';
import { ChatWallpaper } from '#/components/scene/ChatWallpaper';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_LINE } from '#/lib/brand';
import type { ChatPhoto } from '#/lib/chat/chatPhotos';
import { PHOTO_THEME, PICKER_THEMES, type ChatTheme } from '#/lib/chatScenes/chatThemes';
import { SCENE_THUMBS } from '#/lib/chatScenes/thumbs';
import { memo } from '#/lib/memo';
import { CHOSEN_BY_PRESS } from '#/platform/keys';
import { PictureView } from '#/platform/picture';
import { useFrameSize } from '#/platform/window';

const ADD: ChatTheme = { id: '__photoAdd', name: 'Your photo', colors: null, dark: false };
const MINE: ChatTheme = { id: '__photoMine', name: 'My photo (tap to adjust)', colors: null, dark: false };

/** Tiles that choose no theme: one picks a photo, the other places the one there is. */
export const isAddTile = (id: string) => id === ADD.id;
export const isMineTile = (id: string) => id === MINE.id;

interface Props {
  selected: string;
  /** null where the chat can't have a photo. */
  chatKey: string | null;
  photo: ChatPhoto | null;
  onPick: (id: string) => void;
}

export function ThemePage({ selected, chatKey, photo, onPick }: Props) {
  const frame = useFrameSize();
  const width = Math.floor((frame.width - 56) / 3);
  const [first, ...scenes] = PICKER_THEMES;
  const own = chatKey ? [ADD, ...(photo ? [MINE] : [])] : [];
  return (
    <FlatList
      accessibilityRole="radiogroup"
      accessibilityLabel="Theme"
      data={[...(first ? [first] : []), ...own, ...scenes]}
      keyExtractor={({ id }) => id}
      numColumns={3}
      initialNumToRender={3}
      maxToRenderPerBatch={2}
      windowSize={5}
      showsVerticalScrollIndicator={false}
      columnWrapperStyle={styles.line}
      contentContainerStyle={styles.grid}
      renderItem={({ item }) => (
        <ThemeCard
          theme={item}
          width={width}
          photo={isMineTile(item.id) ? photo : null}
          selected={isMineTile(item.id) ? selected === PHOTO_THEME.id : selected === item.id}
          onPick={onPick}
        />
      )}
    />
  );
}

interface CardProps {
  theme: ChatTheme;
  width: number;
  photo: ChatPhoto | null;
  selected: boolean;
  onPick: (id: string) => void;
}

const ThemeCard = memo(function ThemeCard({ theme, width, photo, selected, onPick }: CardProps) {
  const palette = useTheme();
  const box = { w: width, h: Math.round(width * 1.6) };
  return (
    <Touchable
      {...(isAddTile(theme.id) ? {} : { accessibilityRole: 'radio', 'aria-checked': selected })}
      {...(isMineTile(theme.id) && CHOSEN_BY_PRESS)}
      label={theme.name}
      onPress={() => onPick(theme.id)}
      style={{ width }}
    >
      <View
        style={[
          styles.box,
          { width: box.w, height: box.h, backgroundColor: palette.bg },
          selected
            ? { borderWidth: 2.5, borderColor: palette.primary }
            : { borderWidth: 1, borderColor: palette.hairline },
        ]}
      >
        <Picture theme={theme} photo={photo} box={box} />
      </View>
      <Text
        numberOfLines={2}
        style={[styles.name, { color: selected ? palette.primary : palette.text }, selected && styles.bold]}
      >
        {theme.name}
      </Text>
    </Touchable>
  );
});

function Picture({
  theme,
  photo,
  box,
}: Pick<CardProps, 'theme' | 'photo'> & { box: { w: number; h: number } }) {
  const palette = useTheme();
  const { id, art, colors } = theme;
  if (isAddTile(id)) {
    return (
      <View style={styles.add}>
        <Icon name="image" size={26} color={palette.text2} />
        <Text style={[styles.addText, { color: palette.text2 }]}>Choose from gallery</Text>
      </View>
    );
  }
  if (isMineTile(id)) return <ChatPhotoBg photo={photo} box={box} />;
  const thumb = SCENE_THUMBS.get(id);
  if (thumb) return <PictureView source={thumb} contentFit="cover" style={StyleSheet.absoluteFill} />;
  if (art && colors) return <ChatWallpaper id={id} paper={colors[0]} />;
  return (
    <View style={styles.sketch}>
      <View style={[styles.bar, styles.theirs, { backgroundColor: palette.fill }]} />
      <LinearGradient
        colors={BRAND_LINE}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[styles.bar, styles.mine]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { paddingHorizontal: 16, paddingTop: 14, paddingBottom: 20, rowGap: 16 },
  line: { columnGap: 12 },
  box: { borderRadius: 14, overflow: 'hidden' },
  name: { fontSize: 12, lineHeight: 16, textAlign: 'center', marginTop: 6 },
  bold: { fontWeight: '700' },
  add: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8, padding: 8 },
  addText: { fontSize: 11.5, lineHeight: 15, textAlign: 'center' },
  sketch: { flex: 1, justifyContent: 'flex-end', gap: 8, padding: 9 },
  bar: { height: 16, borderRadius: 8 },
  theirs: { width: '62%' },
  mine: { width: '52%', alignSelf: 'flex-end' },
});
