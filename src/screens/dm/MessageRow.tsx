import { useEffect, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { BubbleIn } from '#/components/chat/BubbleIn';
import { GapHeader } from '#/components/chat/GapHeader';
import { isWords } from '#/components/chat/isWords';
import { LikeBadge } from '#/components/chat/LikeBadge';
import { isOneButton, messageName } from '#/components/chat/messageName';
import { MessageTouch } from '#/components/chat/MessageTouch';
import { Revealed } from '#/components/chat/reveal';
import { SendInset } from '#/components/chat/SendInset';
import { SwipeReply } from '#/components/chat/SwipeReply';
import { VanishOut } from '#/components/chat/VanishOut';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useEver } from '#/components/useEver';
import type { AlbumRow } from '#/lib/chat/albums';
import { fmtClock } from '#/lib/chat/times';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import type { RowActs } from './acts';
import { Bubble } from './bubble/Bubble';
import { NoteReplyStrip, QuotedStrip } from './bubble/Quotes';
import { isService, serviceText } from './bubble/serviceText';

interface Props {
  row: AlbumRow;
  acts: RowActs;
  /** Of the other person. */
  peerName: string;
  /** The time above it. */
  gap: string | undefined;
  /** The user has come to this message from a quote of it. */
  flash: boolean;
}

/** One message, and all that fingers do with it. */
export const MessageRow = memo(function MessageRow({ row, acts, peerName, gap, flash }: Props) {
  const { reply, note_reply: note } = row;
  const mine = row.from === 'me';
  const settled = !row.state && !row.unsent && !row.vanishing;
  const bubble = (
    <BubbleIn row={row} mine={mine}>
      <View style={styles.bubble}>
        <Bubble row={row} acts={acts} />
      </View>
    </BubbleIn>
  );
  return (
    <VanishOut row={row}>
      <GapHeader text={gap} />
      <Revealed time={fmtClock(row.created_at)}>
        <SwipeReply onReply={() => acts.chat.reply(row)}>
          <MessageTouch
            label={isService(row) ? serviceText(row) : messageName(row, peerName)}
            whole={isOneButton(row)}
            onDoubleTap={() => settled && acts.chat.toggleLike(row)}
            onLongPress={(rect) => acts.hold({ row, rect })}
          >
            {note && !reply && <NoteReplyStrip note={note} mine={mine} />}
            {reply && (
              <QuotedStrip chat={acts.chat} quote={reply} mine={mine} onPress={() => acts.jumpTo(reply.id)} />
            )}
            <Flash on={flash} row={row}>
              {mine ? <SendInset row={row}>{bubble}</SendInset> : bubble}
              <LikeBadge likes={row.likes} mine={mine} onPress={() => acts.showLikes(row.id)} />
            </Flash>
          </MessageTouch>
        </SwipeReply>
      </Revealed>
    </VanishOut>
  );
});

interface FlashProps extends Pick<Props, 'row'> {
  on: boolean;
  children: ReactNode;
}

function Flash(props: FlashProps) {
  const flashes = useEver(props.on);
  return flashes || !isWords(props.row) ? <Flashing {...props} /> : props.children;
}

function Flashing({ on, row, children }: FlashProps) {
  const mine = row.from === 'me';
  const scale = useAnimatedValue(1);
  useEffect(() => {
    if (!on) return undefined;
    const grow = { toValue: 1.08, duration: 160, easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };
    const back = { toValue: 1, friction: 4, tension: 120, useNativeDriver: NATIVE };
    const run = Animated.sequence([Animated.timing(scale, grow), Animated.spring(scale, back)]);
    run.start();
    return () => {
      run.stop();
      scale.setValue(1);
    };
  }, [on, scale]);
  return (
    <Animated.View style={on && [mine ? styles.right : styles.left, { transform: [{ scale }] }]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bubble: { marginBottom: 6 },
  right: { transformOrigin: 'right center' },
  left: { transformOrigin: 'left center' },
});
