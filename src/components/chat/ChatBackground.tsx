import { LinearGradient } from 'expo-linear-gradient';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ChatPhoto } from '#/lib/chat/chatPhotos';
import type { ChatTheme } from '#/lib/chatScenes/chatThemes';
import { sceneGround } from '#/lib/chatScenes/grounds';
import { memo } from '#/lib/memo';
import { PictureView } from '#/platform/picture';
import { useFadeIn } from '../motion/useFadeIn';
import { ChatWallpaper } from '../scene/ChatWallpaper';
import { SceneGate } from '../scene/SceneGate';
import { ChatPhotoBg } from './ChatPhotoBg';

interface Props {
  theme: ChatTheme;
  /** The photo of a theme that is one. */
  photo?: ChatPhoto | null;
  /** The page has come to rest: a scene may begin. Until then its colours stand there. */
  ready: boolean;
  /** The page is closing: a scene stops where it is. */
  hold: boolean;
}

/** What lies behind the messages of a chat; nothing in the default look. */
export const ChatBackground = memo(function ChatBackground({ theme, photo = null, ready, hold }: Props) {
  const { id, colors, art, scene, dark, bright } = theme;
  // A chat that is new to this phone tells its theme while the page already slides in. Soon, as the words over it have
  // their new colours at once.
  const opacity = useFadeIn(colors ? 'theme' : 'default', true);
  if (!colors) return null;
  if (art) {
    return (
      <Animated.View style={[styles.fill, { opacity, backgroundColor: colors[0] }]}>
        {theme.photo && <ChatPhotoBg photo={photo} />}
        {scene && <PictureView source={sceneGround(id)} style={StyleSheet.absoluteFill} />}
        {scene && <SceneGate id={id} ready={ready} hold={hold} style={styles.onGround} />}
        {!theme.photo && !scene && <ChatWallpaper id={id} paper={colors[0]} />}
        <HeaderVeil dark={dark} />
      </Animated.View>
    );
  }
  return (
    <Animated.View style={[styles.fill, { opacity }]}>
      <LinearGradient colors={colors} start={TOP_LEFT} end={BOTTOM_RIGHT} style={StyleSheet.absoluteFill} />
      {bright && <HeaderVeil dark />}
    </Animated.View>
  );
});

/** Lies behind the header's words: a picture may be as light there as they are, or as dark. */
function HeaderVeil({ dark }: { dark: boolean }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.veil, { height: top + VEIL_H }]}>
      <LinearGradient colors={VEILS[dark ? 'dark' : 'light']} style={StyleSheet.absoluteFill} />
    </View>
  );
}

const VEIL_H = 84;
const VEILS = {
  dark: ['rgba(0,0,0,0.7)', 'rgba(0,0,0,0.62)', 'rgba(0,0,0,0)'],
  light: ['rgba(255,255,255,0.76)', 'rgba(255,255,255,0.66)', 'rgba(255,255,255,0)'],
} as const;
const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  onGround: { backgroundColor: 'transparent' },
  veil: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});
