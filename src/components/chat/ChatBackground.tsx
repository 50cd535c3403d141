import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import type { ChatPhoto } from '#/lib/chat/chatPhotos';
import type { ChatTheme } from '#/lib/chatScenes/chatThemes';
import { memo } from '#/lib/memo';
import { ChatWallpaper } from '../scene/ChatWallpaper';
import { SceneGate } from '../scene/SceneGate';
import { ChatPhotoBg } from './ChatPhotoBg';

interface Props {
  theme: ChatTheme;
  /** Of a theme that is one. */
  photo?: ChatPhoto | null;
  /** The page has come to rest: a scene may begin. */
  ready: boolean;
  /** The page is closing: a scene stops where it is. */
  hold: boolean;
}

/** What lies behind the messages of a chat; nothing in the default look. */
export const ChatBackground = memo(function ChatBackground({ theme, photo = null, ready, hold }: Props) {
  const { id, colors, art, scene } = theme;
  if (!colors) return null;
  if (theme.photo) return <ChatPhotoBg photo={photo} />;
  if (scene) return <SceneGate id={id} ready={ready} hold={hold} />;
  if (art) return <ChatWallpaper id={id} paper={colors[0]} />;
  return (
    <View style={styles.fill}>
      <LinearGradient colors={colors} start={TOP_LEFT} end={BOTTOM_RIGHT} style={StyleSheet.absoluteFill} />
    </View>
  );
});

const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };

const styles = StyleSheet.create({ fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
