import { useEffect } from 'react';
import { Animated, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { sceneRecord } from '#/lib/chatScenes/catalogue';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { ChatScene } from './ChatScene';

interface Props {
  id: string | null | undefined;
  /** Its screen has settled: the scene fades in, over its paper or over what `style` shows instead. */
  ready: boolean;
  hold?: boolean;
  still?: boolean;
  stage?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** What a conversation lays behind its messages; nothing when the id names no scene. */
export function SceneGate({ id, ready, hold = false, still = false, stage = true, style }: Props) {
  const scene = sceneRecord(id);
  const fade = useAnimatedValue(0);
  useEffect(() => {
    if (!ready) return;
    Animated.timing(fade, { toValue: 1, duration: 160, useNativeDriver: NATIVE }).start();
    return () => fade.setValue(0);
  }, [ready, fade]);

  if (!scene) return null;
  return (
    <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: scene.paper }, style]}>
      {ready && (
        <Animated.View style={[StyleSheet.absoluteFill, { opacity: fade }]}>
          <ChatScene id={id} still={still} hold={hold} stage={stage} />
        </Animated.View>
      )}
    </View>
  );
}
