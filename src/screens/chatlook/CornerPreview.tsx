import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ChatPhotoBg } from '#/components/chat/ChatPhotoBg';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { ChatScene } from '#/components/scene/ChatScene';
import { ChatWallpaper } from '#/components/scene/ChatWallpaper';
import { useTheme } from '#/components/theme';
import { BRAND_LINE } from '#/lib/brand';
import { useChatFontStyle } from '#/lib/chat/chatFonts';
import type { ChatPhoto } from '#/lib/chat/chatPhotos';
import { chatTheme, themeInk } from '#/lib/chatScenes/chatThemes';
import { SCENE_THUMBS } from '#/lib/chatScenes/thumbs';
import { NATIVE } from '#/platform/motion';
import { PictureView } from '#/platform/picture';

export const PREVIEW_W = 118;
export const PREVIEW_H = 200;
const FONT_SIZE = { w: 210, h: 92 };

interface Props {
  tab: 'theme' | 'font';
  themeId: string;
  fontId: string;
  photo: ChatPhoto | null;
  /** A scene may move. */
  live: boolean;
  /** Follows the sheet. */
  opacity: Animated.AnimatedInterpolation<number>;
}

/** A corner of the chat as it would look. */
export function CornerPreview({ tab, themeId, fontId, photo, live, opacity }: Props) {
  const palette = useTheme();
  const insets = useSafeAreaInsets();
  const font = useChatFontStyle(fontId);
  const ink = themeInk(chatTheme(themeId));
  const isTheme = tab === 'theme';
  const box = isTheme ? { w: PREVIEW_W, h: PREVIEW_H } : FONT_SIZE;
  const scale = usePop(`${tab} ${isTheme ? themeId : fontId}`);
  const small = font && {
    ...font,
    fontSize: Math.round((font.fontSize ?? 14) * 0.72),
    lineHeight: Math.round((font.lineHeight ?? 19) * 0.72),
  };
  const text = (words: string, color: string) => (
    <Text numberOfLines={isTheme ? 2 : 1} style={[styles.text, small, { color }]}>
      {words}
    </Text>
  );
  return (
    <Animated.View
      style={[
        styles.preview,
        { top: insets.top + 12, width: box.w, height: box.h, backgroundColor: palette.bg },
        { opacity, transform: [{ scale }] },
      ]}
    >
      <Backdrop themeId={themeId} photo={photo} live={live && isTheme} box={box} />
      <View style={[styles.bubble, styles.theirs, { backgroundColor: ink?.otherBubble ?? palette.fill }]}>
        {text(isTheme ? 'omg this theme' : 'this font is so cute', ink?.otherText ?? palette.text)}
      </View>
      <LinearGradient
        colors={BRAND_LINE}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[styles.bubble, styles.mine]}
      >
        {text(isTheme ? 'keeping it 😍' : 'right?? keeping it', '#ffffff')}
      </LinearGradient>
    </Animated.View>
  );
}

interface BackdropProps extends Pick<Props, 'themeId' | 'photo' | 'live'> {
  box: { w: number; h: number };
}

function Backdrop({ themeId, photo, live, box }: BackdropProps) {
  const { id, colors, art, scene, photo: isPhoto } = chatTheme(themeId);
  const thumb = SCENE_THUMBS.get(id);
  if (!colors) return null;
  if (isPhoto) return <ChatPhotoBg photo={photo} box={box} />;
  if (scene && (live || !thumb)) return <ChatScene key={id} id={id} stage />;
  if (scene) return <PictureView source={thumb ?? null} contentFit="cover" style={StyleSheet.absoluteFill} />;
  if (art) return <ChatWallpaper id={id} paper={colors[0]} />;
  return (
    <LinearGradient
      colors={colors}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={StyleSheet.absoluteFill}
    />
  );
}

/** Each new thing to see springs in. */
function usePop(shown: string): Animated.Value {
  const scale = useAnimatedValue(0.9);
  useEffect(() => {
    scale.setValue(0.9);
    const spring = Animated.spring(scale, {
      toValue: 1,
      stiffness: 420,
      damping: 16,
      mass: 0.7,
      useNativeDriver: NATIVE,
    });
    spring.start();
    return () => spring.stop();
  }, [scale, shown]);
  return scale;
}

const styles = StyleSheet.create({
  preview: {
    position: 'absolute',
    right: 16,
    borderRadius: 18,
    borderWidth: 2,
    borderColor: 'rgba(255,255,255,0.9)',
    overflow: 'hidden',
    justifyContent: 'flex-end',
    padding: 7,
    gap: 5,
    pointerEvents: 'none',
  },
  bubble: { maxWidth: '86%', borderRadius: 11, paddingHorizontal: 8, paddingVertical: 5 },
  theirs: { alignSelf: 'flex-start' },
  mine: { alignSelf: 'flex-end' },
  text: { fontSize: 10.5, lineHeight: 14 },
});
