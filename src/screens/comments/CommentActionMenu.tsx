import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { AppModal } from '#/components/overlay/AppModal';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { CommentKind } from '#/contract/comments';
import { openAdminActions, useIsAdmin } from '#/lib/adminSession';
import type { CommentItem } from '#/lib/comments/threads';
import { fmtMs } from '#/lib/voice/audio';
import { NATIVE } from '#/platform/motion';
import { openReport } from '../moderation/report/openReport';

interface Props {
  /** null: closed. */
  item: CommentItem | null;
  kind: CommentKind;
  onClose: () => void;
  onAnswer: (item: CommentItem) => void;
  onDelete: (item: CommentItem) => void;
}

/** What can be done with a comment that was held. */
export function CommentActionMenu({ item, onClose, ...rest }: Props) {
  return (
    <AppModal
      visible={item !== null}
      transparent
      animationType="fade"
      statusBarTranslucent
      onRequestClose={onClose}
    >
      {item && <Menu item={item} onClose={onClose} {...rest} />}
    </AppModal>
  );
}

function Menu({ item, kind, onClose, onAnswer, onDelete }: Props & { item: CommentItem }) {
  const theme = useTheme();
  const isAdmin = useIsAdmin();
  const at = useAnimatedValue(0);
  const [isThere, setThere] = useState(false);
  useEffect(() => {
    const spring = Animated.spring(at, { toValue: 1, friction: 7, tension: 140, useNativeDriver: NATIVE });
    spring.start(({ finished }) => setThere(finished));
    return () => spring.stop();
  }, [at]);
  const then = (act: (item: CommentItem) => void) => () => {
    onClose();
    act(item);
  };
  const { author, text, media_id, duration_s, mine, can_delete, id } = item;
  const motion = {
    opacity: at,
    transform: [
      { scale: at.interpolate({ inputRange: [0, 1], outputRange: [0.92, 1] }) },
      { translateY: at.interpolate({ inputRange: [0, 1], outputRange: [14, 0] }) },
    ],
  };
  return (
    <View style={styles.layer}>
      <Touchable
        label="Close"
        pressedOpacity={1}
        around
        onPress={onClose}
        style={[StyleSheet.absoluteFill, styles.scrim]}
      />
      {/* Browsers darken what lies behind a layer that still has a transform. */}
      <Animated.View style={[styles.menu, !isThere && motion]}>
        <View style={[styles.preview, { backgroundColor: theme.group }]}>
          <Text style={[styles.name, { color: theme.text }]}>{author.username}</Text>
          {!!text && (
            <Text numberOfLines={6} style={[styles.text, { color: theme.text }]}>
              {text}
            </Text>
          )}
          {!!media_id && (
            <Text style={[styles.text, { color: theme.text2 }]}>
              {`Voice note · ${fmtMs((duration_s || 0) * 1000)}`}
            </Text>
          )}
        </View>
        <SheetGroup>
          <SheetRow icon="comment" title="Reply" onPress={then(onAnswer)} />
          {!mine && (
            <SheetRow
              icon="flag"
              danger
              title="Report comment"
              onPress={then(() =>
                openReport({
                  commentId: id,
                  commentKind: kind,
                  person: author,
                  displayName: author.username,
                }),
              )}
            />
          )}
          {can_delete && <SheetRow icon="trash" danger title="Delete comment" onPress={then(onDelete)} />}
          {isAdmin && !mine && (
            <SheetRow
              icon="shield"
              title="Admin: remove, restrict or suspend…"
              onPress={then(() => openAdminActions({ ...author, kind, id }))}
            />
          )}
        </SheetGroup>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 28 },
  scrim: { backgroundColor: 'rgba(0,0,0,0.55)' },
  menu: { width: '100%', maxWidth: 330 },
  preview: { borderRadius: 18, padding: 16, marginBottom: 10 },
  name: { fontSize: 14.5, fontWeight: '700' },
  text: { fontSize: 14.5, lineHeight: 20, marginTop: 4 },
});
