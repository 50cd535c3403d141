import { type ReactNode } from 'react';
import { Animated, type GestureResponderEvent, type Insets, StyleSheet, View } from 'react-native';
import { tapAvatar } from '#/lib/stories/avatarTap';
import { memo } from '#/lib/memo';
import { Avatar, type AvatarProps } from './Avatar';
import { ConicRing } from './ConicRing';
import { RingKivo } from '../rings/RingKivo';
import { useTheme } from '../theme';
import { useStoryPop } from './useStoryPop';
import { useStoryRingStatus } from './useStoryRingStatus';
import { Touchable } from '../Touchable';

interface StoryAvatarProps extends AvatarProps {
  hasStory?: boolean;
  seen?: boolean;
  /** Of the story ring. */
  thickness?: number;
}

/** A person in their story ring: coloured until their story was seen, grey after. Without a story it adds no room. */
export const StoryAvatar = memo(function StoryAvatar({
  size = 32,
  hasStory = false,
  seen = false,
  thickness,
  ring,
  style,
  ...person
}: StoryAvatarProps) {
  const { bg, hairline } = useTheme();
  const width = hasStory ? (thickness ?? Math.max(2, Math.round(size / 22))) : 0;
  const gap = hasStory ? Math.max(1.5, 0.8 * width) : 0;
  const whole = size + 2 * width + 2 * gap;
  // The same views with and without a story: the picture stays up while its ring comes and goes.
  return (
    <View style={[{ width: whole, height: whole }, styles.center, style]}>
      {hasStory && !seen && <ConicRing size={whole} thickness={width} />}
      {hasStory && seen && <View style={[styles.over, disc(whole, hairline)]} />}
      <View style={[styles.center, disc(size + 2 * gap, hasStory ? bg : undefined)]}>
        {!hasStory && <RingKivo ring={ring} size={size} />}
        <Avatar {...person} size={size} />
      </View>
    </View>
  );
});

interface StoryTapAvatarProps extends Omit<AvatarProps, 'uri'> {
  token: string | null | undefined;
  userId: string | null | undefined;
  username: string;
  onProfile?: (event: GestureResponderEvent) => void;
  /** Drawn after the avatar, tapped with it. */
  children?: ReactNode;
  hitSlop?: number | Insets;
}

/** Opens the person's stories where there are any, else their profile. */
export function StoryTapAvatar({
  token,
  userId,
  username,
  onProfile,
  children,
  size = 32,
  style,
  hitSlop = 4,
  ...person
}: StoryTapAvatarProps) {
  const status = useStoryRingStatus(token, [userId]).get(userId ?? '');
  const { ref, style: popStyle, measure } = useStoryPop();
  const who = person.name || username;

  function tap(event: GestureResponderEvent) {
    event.persist();
    measure((rect) => tapAvatar({ username, user_id: userId ?? '' }, () => onProfile?.(event), rect));
  }
  return (
    <Touchable
      label={status?.has_story ? `${who}’s story` : `${who}’s profile`}
      onPress={tap}
      reach={hitSlop}
      // The ring lies around it: it may come late, and nothing moves then.
      style={[{ width: size, height: size }, styles.center, style]}
    >
      <Animated.View ref={ref} style={popStyle}>
        <StoryAvatar {...person} size={size} hasStory={status?.has_story} seen={status?.seen} />
      </Animated.View>
      {children}
    </Touchable>
  );
}

function disc(size: number, backgroundColor?: string) {
  return { width: size, height: size, borderRadius: size / 2, backgroundColor };
}

const styles = StyleSheet.create({
  center: { alignItems: 'center', justifyContent: 'center' },
  over: { position: 'absolute' },
});
