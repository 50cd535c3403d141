import { useEffect, useEffectEvent, useRef } from 'react';
import { ActivityIndicator, Animated, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSlideDepth } from '#/components/page/depth';
import { BackButton } from '#/components/page/BackButton';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { GROWING } from '#/platform/textField';
import { HashtagField } from './HashtagField';
import { MAX_CAPTION } from './newPost';
import { RecordBlock } from './RecordBlock';
import { useNewPost, type NewPostProps } from './useNewPost';
import { Touchable } from '#/components/Touchable';

/** The keyboard is up by then. */
const KEYBOARD_MS = 250;

/** Records a voice post and shares it. Every opening starts empty. */
export function NewPostScreen({ open, ...rest }: NewPostProps & { open: boolean }) {
  return open ? <NewPostScreenInner {...rest} /> : null;
}

function NewPostScreenInner(props: NewPostProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  useSlideDepth(true);
  const page = useOwnFocus(true);
  const { engine, text, setText, sending, hint, message, moves, share, giveUp, leave } = useNewPost(props);
  const { scroll, showEnd } = useScrollToEnd();
  // In a low window the message line lies below the edge.
  const showMessage = useEffectEvent(showEnd);
  useEffect(() => {
    if (message) showMessage();
  }, [message]);
  return (
    <Animated.View
      ref={page}
      tabIndex={-1}
      style={[styles.page, { backgroundColor: theme.bg, paddingTop: insets.top }, moves.page]}
    >
      <View style={styles.header}>
        <View style={styles.side}>
          <BackButton onPress={leave} />
        </View>
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
          New voice post
        </Text>
        <View style={[styles.side, styles.right]}>
          {sending ? (
            <ActivityIndicator color={theme.text2} accessibilityLabel="Sharing" style={styles.spinner} />
          ) : (
            <Touchable
              reach={6}
              onPress={() => {
                if (hint) showEnd();
                void share();
              }}
              style={styles.share}
            >
              <Text style={[styles.shareText, { color: hint ? theme.text3 : theme.primary }]}>Share</Text>
            </Touchable>
          )}
        </View>
      </View>
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: keyboard + insets.bottom + 28 }}
      >
        <RecordBlock engine={engine} sending={sending} onGiveUp={giveUp} />
        <View style={[styles.texts, { borderColor: theme.hairline }]}>
          <TextInput
            accessibilityLabel="Caption"
            multiline
            editable={!sending}
            maxLength={MAX_CAPTION}
            value={text.caption}
            onChangeText={(caption) => setText((now) => ({ ...now, caption }))}
            onFocus={showEnd}
            placeholder="Write a caption…"
            placeholderTextColor={theme.text3}
            style={[styles.caption, GROWING, { color: theme.text }]}
          />
          <HashtagField
            tags={text.tags}
            draft={text.draft}
            editable={!sending}
            onChange={(tags) => setText((now) => ({ ...now, ...tags }))}
            onEntry={showEnd}
          />
          <Animated.Text
            accessibilityLiveRegion="polite"
            style={[
              styles.message,
              message ? [styles.alert, { color: theme.notify }] : { color: theme.text3 },
              moves.message,
            ]}
          >
            {message || hint}
          </Animated.Text>
        </View>
      </ScrollView>
    </Animated.View>
  );
}

/** The fields stand at the page's end, where the keyboard comes up. */
function useScrollToEnd() {
  const scroll = useRef<ScrollView>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const showEnd = () => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => scroll.current?.scrollToEnd(), KEYBOARD_MS);
  };
  return { scroll, showEnd };
}

const styles = StyleSheet.create({
  page: {
    ...StyleSheet.absoluteFill,
    shadowColor: 'transparent',
  },
  header: { flexDirection: 'row', alignItems: 'center', height: 52, paddingHorizontal: 8 },
  side: { width: 76, alignItems: 'flex-start' },
  right: { alignItems: 'flex-end' },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  share: { height: 44, justifyContent: 'center', paddingHorizontal: 10 },
  shareText: { fontSize: 16, fontWeight: '700' },
  spinner: { marginRight: 20 },
  texts: { marginHorizontal: 20, paddingTop: 16, gap: 12, borderTopWidth: StyleSheet.hairlineWidth },
  caption: { minHeight: 72, padding: 0, fontSize: 16, lineHeight: 22, textAlignVertical: 'top' },
  message: { minHeight: 20, marginTop: 8, fontSize: 13.5, lineHeight: 20, textAlign: 'center' },
  alert: { fontWeight: '700' },
});
