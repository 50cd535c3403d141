import { useEffect, useRef } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { GROWING } from '#/platform/textField';
import { useComments } from './useComments';

interface Props {
  token: string;
  storyId: string;
  isOff: boolean;
  draft: string;
  onDraft: (text: string) => void;
}

/** Says something about the story without opening its comments. */
export function QuickComment({ token, storyId, isOff, draft, onDraft }: Props) {
  const comments = useComments(token, storyId);
  const current = useRef({ storyId, draft });
  useEffect(() => {
    current.current = { storyId, draft };
  }, [storyId, draft]);
  const text = draft.trim();

  async function send() {
    if (!text || isOff) return;
    onDraft('');
    try {
      await comments.send({ text, parentId: null });
    } catch (error) {
      showToast(errorText(error, 'Could not send your comment'));
      const now = current.current;
      if (now.storyId === storyId && now.draft === '') onDraft(draft);
    }
  }
  const label = isOff ? 'Comments are off' : 'Say something…';
  return (
    <View style={[styles.pill, isOff && styles.off]}>
      <TextInput
        accessibilityLabel={label}
        placeholder={label}
        placeholderTextColor="rgba(255,255,255,0.75)"
        value={draft}
        onChangeText={onDraft}
        editable={!isOff}
        multiline
        style={[styles.field, GROWING]}
      />
      {!isOff && text !== '' && (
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
