import { useRef, useState } from 'react';
import { type GestureResponderEvent, Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { measureInFrame, type ScreenRect } from '#/components/measure';
import { CollapseOut } from '#/components/motion/CollapseOut';
import { Enter, playEntrance } from '#/components/motion/Enter';
import { FollowPill } from '#/components/motion/FollowPill';
import { useHeartBursts } from '#/components/motion/heartBursts';
import { Shatter } from '#/components/motion/Shatter';
import { useTheme } from '#/components/theme';
import { inBothThemes } from '../inBothThemes';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

function Entrance() {
  const [round, setRound] = useState(0);
  const { card, text } = useTheme();
  const play = () => {
    playEntrance();
    setRound(round + 1);
  };
  return (
    <Pressable accessibilityRole="button" onPress={play} style={styles.stack}>
      {[0, 1, 2, 3].map((index) => (
        <Enter key={`${round} ${index}`} index={index} spring={index === 3}>
          <Text style={[styles.card, { backgroundColor: card, color: text }]}>Sign in {index + 1}</Text>
        </Enter>
      ))}
    </Pressable>
  );
}

function Hearts() {
  const { spawn, layer } = useHeartBursts();
  const { card } = useTheme();
  const box = useRef<View>(null);
  const like = async ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
    const place = await measureInFrame(box.current);
    if (place) spawn(pageX - place.x, pageY - place.y);
  };
  return (
    <View ref={box}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Like"
        onPress={like}
        style={{ height: 200, backgroundColor: card }}
      />
      {layer}
    </View>
  );
}

function Deleted() {
  const { card, text } = useTheme();
  const box = useRef<View>(null);
  const [rect, setRect] = useState<ScreenRect | null>(null);
  const [gone, setGone] = useState(false);
  const remove = async () => {
    setRect(await measureInFrame(box.current));
    setGone(true);
  };
  return (
    <View>
      <CollapseOut active={gone}>
        <Pressable accessibilityRole="button" accessibilityLabel="Delete" ref={box} onPress={remove}>
          <View style={[styles.post, { backgroundColor: card, opacity: gone ? 0 : 1 }]}>
            <Image source={{ uri: PHOTO }} style={styles.photo} />
          </View>
        </Pressable>
      </CollapseOut>
      <Text onPress={() => setGone(false)} style={{ color: text }}>
        Bring it back
      </Text>
      <Shatter
        rect={rect}
        color={card}
        image={rect && { uri: PHOTO, x: 20, y: 20, w: rect.w - 40, h: 160 }}
        onDone={() => setRect(null)}
      />
    </View>
  );
}

function Pills() {
  const [following, setFollowing] = useState(false);
  const { text } = useTheme();
  return (
    <View style={styles.stack}>
      <FollowPill whom="Ines" following={following} onToggle={setFollowing} />
      <FollowPill whom="Ines" following={false} onToggle={() => undefined} />
      <Text onPress={() => setFollowing(false)} style={{ color: text }}>
        Unfollow
      </Text>
    </View>
  );
}

export const page: GalleryPage = {
  title: 'motion',
  items: [
    { name: 'entrance', draw: inBothThemes(Entrance) },
    { name: 'hearts', draw: inBothThemes(Hearts) },
    { name: 'deleted card', draw: inBothThemes(Deleted) },
    { name: 'follow pill', draw: inBothThemes(Pills) },
  ],
};

const styles = StyleSheet.create({
  stack: { gap: 8 },
  card: { padding: 16, borderRadius: 12 },
  post: { height: 200, borderRadius: 22, padding: 20 },
  photo: { flex: 1 },
});
