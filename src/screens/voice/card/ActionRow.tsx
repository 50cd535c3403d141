import { useState, type ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon } from '#/components/icons/Icon';
import { PopIcon } from '#/components/icons/PopIcon';
import { RepostIcon } from '#/components/icons/RepostIcon';
import { usePressSpring } from '#/components/motion/usePressSpring';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { usePostActions } from './usePostActions';
import { LikeBurst } from './LikeBurst';

interface Props {
  mine: boolean;
  actions: ReturnType<typeof usePostActions>;
  onComment: () => void;
  onShare: () => void;
}

export function ActionRow({ mine, actions, onComment, onShare }: Props) {
  const { text, primary } = useTheme();
  const [burst, setBurst] = useState(0);
  const { liked, reposted, saved } = actions;
  function like() {
    if (!liked) setBurst(burst + 1);
    actions.toggleLike();
  }
  return (
    <View style={styles.row}>
      <Button label={liked ? 'Unlike' : 'Like'} onPress={like}>
        <HeartGradient size={26} filled={liked} color={text} />
        <LikeBurst burst={burst} />
      </Button>
      <Button label="Comments" onPress={onComment}>
        <Icon name="comment" size={25} color={text} />
      </Button>
      {!mine && (
        <Button label={reposted ? 'Remove repost' : 'Repost'} onPress={actions.toggleRepost}>
          <RepostIcon size={25} active={reposted} color={text} activeColor={primary} />
        </Button>
      )}
      <Button label="Share" onPress={onShare}>
        <Icon name="send" size={25} color={text} />
      </Button>
      <View style={styles.space} />
      <Button label={saved ? 'Remove from saved' : 'Save'} onPress={actions.toggleSave}>
        <PopIcon active={saved}>
          <Icon name="bookmark" size={25} color={text} fill={saved ? text : 'none'} />
        </PopIcon>
      </Button>
    </View>
  );
}

function Button({ label, onPress, children }: { label: string; onPress: () => void; children: ReactNode }) {
  const press = usePressSpring(0.88);
  // Can move only once it is pressed: most buttons never are, and a list that scrolls makes many.
  const [gives, setGives] = useState(false);
  const begin = () => {
    setGives(true);
    press.in();
  };
  return (
    <Touchable label={label} reach={8} onPress={onPress} onPressIn={begin} onPressOut={press.out}>
      {/* The touch begins on the button: a browser knows no click on what was drawn anew meanwhile. */}
      <View style={styles.icon}>
        {gives ? (
          <Animated.View style={{ transform: [{ scale: press.scale }] }}>{children}</Animated.View>
        ) : (
          children
        )}
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 18,
    paddingHorizontal: 14,
    marginTop: 12,
    zIndex: 1,
  },
  icon: { pointerEvents: 'none' },
  space: { flex: 1 },
});
