import { StyleSheet, TextInput, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { noteFailed, postName } from '#/lib/comments/leftComments';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import { hideKeyboard } from '#/platform/keyboard';
import { GROWING } from '#/platform/textField';
import { NOTHING, useComments } from './useComments';
import { useReturnedWords } from './useReturnedWords';
import type { StoryField } from './useStoryField';

interface Props {
  token: string;
  storyId: string;
  /** The username of the story's author. */
  handle: string;
  isOff: boolean;
  field: StoryField;
}

/** Says something about the story without opening its comments. */
export function QuickComment({ token, storyId, handle, isOff, field }: Props) {
  const comments = useComments(token, storyId);
  const { saying, say, write, hasWords } = field;
  const name = postName(handle, 'story', false);
  const returned = useReturnedWords(token, storyId, name, field, isOff);
  const startHere = usePlace(storyId);

  async function send() {
    if (!hasWords || isOff) return;
    const { tried: sending, sent } = comments.send(saying);
    const tried = returned.keep(sending);
    const isStillHere = startHere();
    // The story goes on.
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
        accessibilityLabel={label}
        placeholder={label}
        placeholderTextColor="rgba(255,255,255,0.75)"
        value={saying.text}
        onChangeText={write}
        {...field.focusEvents}
        editable={!isOff}
        multiline
        style={[styles.field, GROWING]}
      />
      {!isOff && hasWords && (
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
