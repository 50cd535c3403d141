import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, Text } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { Avatar } from '#/components/person/Avatar';
import { Touchable } from '#/components/Touchable';
import type { PostComment } from '#/contract/comments';
import { ownWay } from '#/lib/fromLeft';
import { NATIVE } from '#/platform/motion';
import { social } from '#/social';
import { latestOf } from './useComments';

interface Props {
  token: string;
  storyId: string;
  onOpen: () => void;
}

const EACH_MS = 3_200;
const OUT_MS = 220;
const IN_MS = 260;

/** The latest comments in turn, each time the story is shown. */
export function CommentTicker(props: Props) {
  return <Ticker key={`${props.storyId} ${props.token}`} {...props} />;
}

function Ticker({ token, storyId, onOpen }: Props) {
  const [comments, setComments] = useState<PostComment[]>([]);
  const [index, setIndex] = useState(0);
  const opacity = useAnimatedValue(1);

  useEffect(() => {
    let shown = true;
    social.storyComments(token, storyId).then(
      (reply) => shown && setComments(latestOf(reply.comments ?? [])),
      () => undefined,
    );
    return () => {
      shown = false;
    };
  }, [token, storyId]);

  const count = comments.length;
  useEffect(() => {
    if (count < 2) return;
    const fade = (toValue: number, duration: number) =>
      Animated.timing(opacity, {
        toValue,
        duration,
        easing: Easing.inOut(Easing.ease),
        useNativeDriver: NATIVE,
      });
    const clock = setInterval(() => {
      fade(0, OUT_MS).start(({ finished }) => {
        if (!finished) return;
        setIndex((at) => (at + 1) % count);
        fade(1, IN_MS).start();
      });
    }, EACH_MS);
    return () => {
      clearInterval(clock);
      opacity.stopAnimation();
    };
  }, [count, opacity]);

  const comment = comments[index];
  if (!comment) return null;
  const { author, text } = comment;
  return (
    <Animated.View style={[styles.place, { opacity }]}>
      <Touchable label={`Comments: ${author.username} ${text}`} onPress={onOpen} style={styles.pill}>
        <Avatar size={22} name={author.name} avatarKind={author.avatar_kind} avatarRef={author.avatar_ref} />
        <Text numberOfLines={1} style={styles.text}>
          <Text style={styles.name}>{author.username}</Text> {ownWay(text)}
        </Text>
      </Touchable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { alignSelf: 'flex-start', maxWidth: '100%' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 6,
    paddingLeft: 7,
    paddingRight: 14,
    borderRadius: 18,
    backgroundColor: 'rgba(0,0,0,0.42)',
  },
  text: { flexShrink: 1, color: '#fff', fontSize: 12.5 },
  name: { fontWeight: '700' },
});
