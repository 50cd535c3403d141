import { useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { noteFailed, postName } from '#/lib/comments/leftComments';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import { goesByKeys } from '#/platform/focus';
import { hideKeyboard } from '#/platform/keyboard';
import { GROWING } from '#/platform/textField';
import { written } from '#/shared/written';
import { NOTHING, useComments, type SayingField } from './useComments';
import { useReturnedWords } from './useReturnedWords';

interface Props {
  token: string;
  storyId: string;
  /** The username of the story's author. */
  handle: string;
  isOff: boolean;
  field: SayingField;
  /** Somebody is about to write, or has deleted what they wrote: until they send it or leave the field. */
  onBegin: (begins: boolean) => void;
}

/** Says something about the story without opening its comments. */
export function QuickComment({ token, storyId, handle, isOff, field, onBegin }: Props) {
  const comments = useComments(token, storyId);
  const { saying, say, write } = field;
  const name = postName(handle, 'story', false);
  const returned = useReturnedWords(token, storyId, name, field, isOff);
  const startHere = usePlace(storyId);
  const isEmpty = written(saying.text) === '';

  // On a phone the field keeps the focus when its keyboard is sent away, and hears nothing when that comes back.
  const input = useRef<TextInput>(null);
  const hasKeyboard = useKeyboardHeight() > 0;
  const follow = useEffectEvent(() => onBegin(hasKeyboard && input.current?.isFocused() === true));
  useEffect(() => follow(), [hasKeyboard]);

  async function send() {
    if (isEmpty || isOff) return;
    const { tried: sending, sent } = comments.send(saying);
    const tried = returned.keep(sending);
    const isStillHere = startHere();
    // The story goes on, and the next tap into the field is heard again.
    hideKeyboard();
    say(NOTHING);
    try {
      await sent;
      returned.drop(tried);
    } catch (error) {
      const isSeen = isStillHere();
      if (isSeen) showToast(errorText(error, 'Could not send your comment'));
      noteFailed(tried.key, { token, postId: storyId, post: name }, error, isSeen);
      returned.add(saying.text, tried);
    }
  }
  const label = isOff ? 'Comments are off' : 'Say something…';
  return (
    <View style={[styles.pill, isOff && styles.off]}>
      <TextInput
        ref={input}
        accessibilityLabel={label}
        placeholder={label}
        placeholderTextColor="rgba(255,255,255,0.75)"
        value={saying.text}
        onChangeText={write}
        // Whoever goes by keys only passes through it.
        onFocus={() => onBegin(!goesByKeys())}
        onBlur={() => onBegin(false)}
        editable={!isOff}
        multiline
        style={[styles.field, GROWING]}
      />
      {!isOff && !isEmpty && (
        <IconButton
          icon="send"
          label="Send"
          size={38}
          iconSize={21}
          color="#fff"
          onPress={() => void send()}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 46,
    maxHeight: 120,
    borderRadius: 23,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.35)',
    backgroundColor: 'rgba(255,255,255,0.16)',
    paddingLeft: 16,
    paddingRight: 4,
  },
  off: { opacity: 0.5 },
  field: { flex: 1, minWidth: 0, maxHeight: 100, paddingVertical: 10, color: '#fff', fontSize: 15 },
});
