import { useLayoutEffect, useRef } from 'react';
import { Animated, Easing, ScrollView, StyleSheet, Text, View } from 'react-native';
import { BRAND_B } from '#/lib/brand';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { NATIVE } from '#/platform/motion';
import { Avatar, type PersonLook } from './Avatar';
import { ConicRing, SpinningRing } from './ConicRing';
import { Icon } from '../icons/Icon';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useMouseScroll } from '../motion/useMouseScroll';
import { useNearEntries } from '../motion/useNearEntries';
import { type ThemePalette, useTheme } from '../theme';
import { useSteadyOrder } from './useSteadyOrder';
import { useStoryPop } from './useStoryPop';
import { Touchable } from '../Touchable';

export interface StoryTrayEntry extends Omit<PersonLook, 'ring'> {
  username: string;
  name: string;
  /** The signed-in person's own place, with or without a story. */
  mine: boolean;
  seen: boolean;
}

interface Props {
  stories: readonly StoryTrayEntry[];
  /** An entry was tapped; where its picture stands, when that can be told. */
  onOpen: (index: number, rect: StoryOriginRect | null) => void;
  /** One more story, for somebody who has one. */
  onAddNew: () => void;
  /** Of the user's own story. */
  posting?: boolean;
  hasStory?: boolean;
}

const PICTURE = 66;
const GAP = 14;
const BADGE_REACH = 10;
const TO_NEW_PLACE = { toValue: 0, duration: 220, easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };

/** The stories above the home feed. */
export function StoryRow({ stories, onOpen, onAddNew, posting = false, hasStory = false }: Props) {
  const strip = useRef<ScrollView>(null);
  useMouseScroll(strip);
  const { order, hold } = useSteadyOrder(stories.map(({ username }) => username));
  const { drawn, follow } = useNearEntries(order.length, PICTURE + GAP);
  const others = order.length - drawn;
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={64}
      onScroll={({ nativeEvent }) => follow(nativeEvent)}
      contentContainerStyle={styles.row}
    >
      {order.slice(0, drawn).map((index, place) => {
        const story = stories[index]!;
        return (
          <Entry
            key={story.username}
            place={place}
            story={story}
            posting={story.mine && posting}
            hasStory={!story.mine || hasStory}
            onOpen={(rect) => {
              if (hasStory || !story.mine) hold();
              onOpen(index, rect);
            }}
            onAdd={hasStory ? onAddNew : () => onOpen(index, null)}
          />
        );
      })}
      {others > 0 && <View style={{ width: others * (PICTURE + GAP) - GAP }} />}
    </ScrollView>
  );
}

interface EntryProps {
  place: number;
  story: StoryTrayEntry;
  posting: boolean;
  hasStory: boolean;
  onOpen: (rect: StoryOriginRect | null) => void;
  onAdd: () => void;
}

function Entry({ place, story, posting, hasStory, onOpen, onAdd }: EntryProps) {
  const theme = useTheme();
  const { ref, style: popStyle, measure } = useStoryPop();
  const aside = useSlideFrom(place);
  const label = posting ? 'Posting…' : story.mine ? 'Your story' : story.name;
  return (
    <Animated.View style={{ transform: [{ translateX: aside }] }}>
      <Touchable label={label} onPress={() => measure(onOpen)} style={styles.entry}>
        <Animated.View ref={ref} style={[styles.picture, popStyle]}>
          <Ring story={story} posting={posting} hasStory={hasStory} theme={theme} />
          <View style={[styles.gap, { borderColor: theme.bg, backgroundColor: theme.bg }]}>
            {hasStory || posting ? (
              <Avatar name={story.name} size={55} avatarKind={story.avatarKind} avatarRef={story.avatarRef} />
            ) : (
              <View style={[styles.empty, { backgroundColor: theme.fill }]}>
                <Icon name="plus" size={28} color={theme.text2} strokeWidth={1.6} />
              </View>
            )}
          </View>
        </Animated.View>
        <Text
          numberOfLines={1}
          // Larger, "Your story" would be cut.
          maxFontSizeMultiplier={1.15}
          style={[styles.label, { color: theme.text }]}
        >
          {label}
        </Text>
      </Touchable>
      {story.mine && !posting && (
        <Animated.View style={[styles.badgePlace, popStyle]}>
          <Touchable
            label={hasStory ? 'Add to your story' : 'New story'}
            reach={BADGE_REACH}
            onPress={onAdd}
            style={[styles.badge, { borderColor: theme.bg }]}
          >
            <Icon name="plus" size={17} color="#fff" strokeWidth={3} />
          </Touchable>
        </Animated.View>
      )}
    </Animated.View>
  );
}

/** A person who gets another place slides there from the old one. */
function useSlideFrom(place: number): Animated.Value {
  const aside = useAnimatedValue(0);
  const last = useRef(place);
  useLayoutEffect(() => {
    const steps = last.current - place;
    last.current = place;
    if (steps === 0) return;
    aside.setValue(steps * (PICTURE + GAP));
    Animated.timing(aside, TO_NEW_PLACE).start();
  }, [place, aside]);
  return aside;
}

function Ring({
  story,
  posting,
  hasStory,
  theme,
}: Pick<EntryProps, 'story' | 'posting' | 'hasStory'> & { theme: ThemePalette }) {
  if (posting) return <SpinningRing size={PICTURE} />;
  if (!hasStory) return <View style={[styles.circle, styles.outline, { borderColor: theme.hairline }]} />;
  if (!story.mine && story.seen) {
    return <View style={[styles.circle, { backgroundColor: theme.hairline }]} />;
  }
  return <ConicRing size={PICTURE} />;
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 12, paddingTop: 6, paddingBottom: 10, gap: GAP },
  entry: { width: PICTURE, alignItems: 'center', gap: 5 },
  picture: { width: PICTURE, height: PICTURE, alignItems: 'center', justifyContent: 'center' },
  circle: { position: 'absolute', width: PICTURE, height: PICTURE, borderRadius: PICTURE / 2 },
  outline: { borderWidth: 2 },
  // Browsers round borders down, and what is inside has room to move.
  gap: {
    width: 60,
    height: 60,
    borderRadius: 30,
    borderWidth: 2.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  empty: { width: 55, height: 55, borderRadius: 27.5, alignItems: 'center', justifyContent: 'center' },
  label: { fontSize: 12, maxWidth: PICTURE },
  badgePlace: {
    position: 'absolute',
    width: PICTURE,
    height: PICTURE,
    alignItems: 'flex-end',
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  badge: {
    width: 21,
    height: 21,
    borderRadius: 10.5,
    borderWidth: 2,
    backgroundColor: BRAND_B,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
