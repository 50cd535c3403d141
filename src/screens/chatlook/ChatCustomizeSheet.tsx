import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GlassSegment } from '#/components/glass/GlassSegment';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { AppModal } from '#/components/overlay/AppModal';
import { outOfReach } from '#/components/page/outOfReach';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_LINE } from '#/lib/brand';
import {
  clearChatPhoto,
  getChatPhoto,
  setChatPhoto,
  useChatPhoto,
  type ChatPhotoPlacement,
  type PickedChatPhoto,
} from '#/lib/chat/chatPhotos';
import { PHOTO_THEME } from '#/lib/chatScenes/chatThemes';
import { pickBackdrop } from '#/lib/pictures/pickImage';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { ChatPhotoEditor } from './ChatPhotoEditor';
import { CornerPreview, PREVIEW_H } from './CornerPreview';
import { FontPage } from './FontPage';
import { lookChoice, type ChatLookChoice } from './lookChoice';
import { isAddTile, isMineTile, ThemePage } from './ThemePage';
import { useWarmUp } from './useWarmUp';

interface Props {
  open: boolean;
  onClose: () => void;
  themeId: string | null | undefined;
  fontId: string | null | undefined;
  /** The key of the chat's own photo on this phone; null where the chat can't have one. */
  chatKey: string | null;
  /** Saves the choice. Once that has worked, the sheet removes the photo of a chat that got a theme. */
  onApply: (choice: ChatLookChoice) => Promise<unknown> | void;
}

type Tab = 'theme' | 'font';

const TABS = [
  ['theme', 'Theme'],
  ['font', 'Font'],
] as const;
const GONE_MS = 320;
/** Lower than this, no theme shows whole. */
const LEAST = 320;

/** Dresses a chat: a scene or a photo of one's own, and a font. Each opening starts from what the chat wears. */
export function ChatCustomizeSheet(props: Props) {
  const { open, onClose } = props;
  const [opening, setOpening] = useState(0);
  const [wasOpen, setWasOpen] = useState(false);
  const [drawn, setDrawn] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) {
      setOpening(opening + 1);
      setDrawn(true);
    }
  }
  return (
    <AppModal visible={drawn} transparent hides statusBarTranslucent onRequestClose={onClose}>
      <Customize key={opening} {...props} onGone={() => setDrawn(false)} />
    </AppModal>
  );
}

interface Editing {
  photo: PickedChatPhoto;
  place: ChatPhotoPlacement | null;
  hasSaved: boolean;
}

function Customize({
  open,
  onClose,
  themeId,
  fontId,
  chatKey,
  onApply,
  onGone,
}: Props & { onGone: () => void }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const frame = useFrameSize();
  const photo = useChatPhoto(chatKey);
  const [tab, setTab] = useState<Tab>('theme');
  /** null until the user's first tap: until then the sheet follows the look that the chat has. */
  const [picked, setPicked] = useState<{ theme: string; font: string } | null>(null);
  const [editing, setEditing] = useState<Editing | null>(null);
  const { live, fontsReady } = useWarmUp(open, tab === 'font');
  const shown = usePresence(open, onGone);

  const given = { theme: themeId ?? 'default', font: fontId ?? 'default' };
  const chosen = picked ?? { ...given, theme: photo ? PHOTO_THEME.id : given.theme };
  const choice = lookChoice({ given, chosen, hasPhoto: photo !== null });
  const isChanged = choice.theme !== null || choice.font !== null;
  const room = frame.height - insets.top - 12;
  // On a phone held sideways in a browser there is room for the choices, but not for the preview.
  const previews = room - PREVIEW_H - 14 >= LEAST;
  const height = Math.round(previews ? room - PREVIEW_H - 14 : room);

  function pickTheme(id: string) {
    if (isAddTile(id)) return void choosePhoto();
    if (!isMineTile(id)) return setPicked({ ...chosen, theme: id });
    setPicked({ ...chosen, theme: PHOTO_THEME.id });
    if (photo) setEditing({ photo, place: photo, hasSaved: true });
  }
  async function choosePhoto() {
    const asset = await pickBackdrop().catch(() => null);
    if (!asset?.uri || !asset.width || !asset.height) return;
    setEditing({ photo: { uri: asset.uri, w: asset.width, h: asset.height }, place: null, hasSaved: false });
  }
  async function apply() {
    const covers = photo !== null && chosen.theme !== PHOTO_THEME.id;
    try {
      await onApply(choice);
      // Another photo may have been set while the theme was saved.
      if (covers && getChatPhoto(chatKey) === photo) clearChatPhoto(chatKey);
    } catch {
      // The photo stays; it is up to `onApply` to tell the user.
    }
  }

  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  const opacity = shown.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' });
  return (
    <View style={styles.layer}>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: theme.isDark ? '#00000080' : '#0000004d', opacity },
        ]}
      >
        <Touchable label="Close" pressedOpacity={1} around onPress={onClose} style={styles.fill} />
      </Animated.View>
      <Animated.View
        style={[styles.sheet, { height, backgroundColor: theme.sheet, transform: [{ translateY }] }]}
      >
        <View style={[styles.handle, { backgroundColor: theme.text3 }]} />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Customize
        </Text>
        <GlassSegment items={TABS} value={tab} onChange={setTab} />
        <Pager tab={tab} width={frame.width}>
          <ThemePage selected={chosen.theme} chatKey={chatKey} photo={photo} onPick={pickTheme} />
          <FontPage
            selected={chosen.font}
            ready={fontsReady}
            onPick={(font) => setPicked({ ...chosen, font })}
          />
        </Pager>
        <View style={[styles.footer, { paddingBottom: insets.bottom + 12 }]}>
          <Touchable
            label="Apply"
            disabled={!isChanged}
            onPress={() => void apply()}
            style={!isChanged && styles.off}
          >
            <LinearGradient
              colors={BRAND_LINE}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={styles.apply}
            >
              <Text style={styles.applyText}>Apply</Text>
            </LinearGradient>
          </Touchable>
        </View>
      </Animated.View>
      {previews && (
        <CornerPreview
          tab={tab}
          themeId={chosen.theme}
          fontId={chosen.font}
          photo={photo}
          live={live}
          opacity={opacity}
        />
      )}
      <ChatPhotoEditor
        open={editing !== null}
        photo={editing?.photo ?? null}
        place={editing?.place ?? null}
        hasSaved={editing?.hasSaved ?? false}
        onCancel={() => setEditing(null)}
        onDone={(place) => {
          void setChatPhoto(chatKey, editing?.photo ?? null, place);
          setEditing(null);
          onClose();
        }}
        onRemove={() => {
          clearChatPhoto(chatKey);
          setEditing(null);
          setPicked({ ...chosen, theme: given.theme });
        }}
      />
    </View>
  );
}

/** From 0 to 1 as the sheet comes, and back. */
function usePresence(open: boolean, onGone: () => void): Animated.Value {
  const shown = useAnimatedValue(0);
  const gone = useEffectEvent(onGone);
  useEffect(() => {
    if (open) {
      const spring = { toValue: 1, stiffness: 260, damping: 30, mass: 0.9, useNativeDriver: NATIVE };
      Animated.spring(shown, spring).start();
      return undefined;
    }
    const timer = setTimeout(() => gone(), GONE_MS);
    Animated.timing(shown, { toValue: 0, duration: 200, useNativeDriver: NATIVE }).start(
      ({ finished }) => finished && gone(),
    );
    return () => clearTimeout(timer);
  }, [open, shown]);
  return shown;
}

function Pager({
  tab,
  width,
  children,
}: {
  tab: Tab;
  width: number;
  children: [React.ReactNode, React.ReactNode];
}) {
  const at = useAnimatedValue(0);
  useEffect(() => {
    const toValue = tab === 'theme' ? 0 : 1;
    Animated.spring(at, { toValue, stiffness: 300, damping: 32, useNativeDriver: NATIVE }).start();
  }, [at, tab]);
  const translateX = at.interpolate({ inputRange: [0, 1], outputRange: [0, -width] });
  return (
    <View style={styles.pager}>
      <Animated.View style={[styles.pages, { width: 2 * width, transform: [{ translateX }] }]}>
        <View {...outOfReach(tab !== 'theme')} style={{ width }}>
          {children[0]}
        </View>
        <View {...outOfReach(tab !== 'font')} style={{ width }}>
          {children[1]}
        </View>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  fill: { flex: 1 },
  sheet: { borderTopLeftRadius: 28, borderTopRightRadius: 28, overflow: 'hidden' },
  handle: { alignSelf: 'center', width: 38, height: 5, borderRadius: 2.5, marginTop: 9, opacity: 0.5 },
  title: { fontSize: 17, fontWeight: '700', textAlign: 'center', marginTop: 10, marginBottom: 4 },
  pager: { flex: 1, overflow: 'hidden' },
  pages: { flex: 1, flexDirection: 'row' },
  footer: { paddingHorizontal: 16, paddingTop: 10 },
  off: { opacity: 0.45 },
  apply: { height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center' },
  applyText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
});
