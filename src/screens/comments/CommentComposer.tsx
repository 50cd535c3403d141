import { LinearGradient } from 'expo-linear-gradient';
import { useRef } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { Icon } from '#/components/icons/Icon';
import { useFieldNext } from '#/components/page/useFieldNext';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { RecordingPill } from '#/components/voice/RecordingPill';
import { VoiceNoteBar } from '#/components/voice/VoiceNoteBar';
import { BRAND_LINE } from '#/lib/brand';
import { useMyFace } from '#/lib/myFace';
import { isRecording } from '#/lib/voice/take';
import { keepsWriting } from '#/platform/focus';
import { GROWING } from '#/platform/textField';
import type { Comments } from './useComments';

const COMMENT_EMOJI = ['❤️', '🙌', '🔥', '👏', '😢', '😍', '😮', '😂'];

interface Props {
  comments: Comments;
  me: string;
  /** The author of the post. */
  handle: string;
}

export function CommentComposer({ comments, me, handle }: Props) {
  const theme = useTheme();
  const face = useMyFace();
  const { draft, setDraft, answered, recording, take, error, canSend } = comments;
  const field = useRef<TextInput>(null);
  useFieldNext(answered, () => field.current?.focus());
  const label = answered ? `Reply to ${answered.author.username}…` : `Add a comment for ${handle}`;
  return (
    <View {...keepsWriting} style={[styles.composer, { borderColor: theme.hairline }]}>
      {!!error && (
        <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
          {error}
        </Text>
      )}
      {answered && (
        <View style={styles.answered}>
          <Text numberOfLines={1} style={[styles.answeredText, { color: theme.text2 }]}>
            {'Replying to '}
            <Text style={styles.bold}>{answered.author.username}</Text>
          </Text>
          <IconButton
            icon="close"
            label="Don’t reply"
            size={24}
            iconSize={14}
            reach={10}
            color={theme.text2}
            onPress={() => comments.answer(null)}
          />
        </View>
      )}
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.emojis}
        style={styles.emojiRow}
      >
        {COMMENT_EMOJI.map((emoji) => (
          <Touchable key={emoji} label={`Add ${emoji}`} reach={5} onPress={() => setDraft(draft + emoji)}>
            <Text style={styles.emoji}>{emoji}</Text>
          </Touchable>
        ))}
      </ScrollView>
      {recording.take && (
        <View style={styles.take}>
          <VoiceNoteBar
            t={{ ...theme, fill: theme.group }}
            uri={recording.take.uri}
            durationSec={recording.seconds}
            seed={recording.take.uri}
            width={250}
          />
          <IconButton
            icon="close"
            label="Discard the voice note"
            size={28}
            iconSize={14}
            reach={8}
            ground={theme.group}
            onPress={take.discard}
          />
        </View>
      )}
      {isRecording(recording) ? (
        <View style={styles.row}>
          <IconButton
            icon="trash"
            label="Throw the recording away"
            size={38}
            iconSize={20}
            color={theme.notify}
            onPress={take.discard}
          />
          <RecordingPill engine={take} height={24} />
          <Touchable label="Finish the recording" givesWay onPress={() => void take.stop()}>
            <LinearGradient
              colors={BRAND_LINE}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={styles.round}
            >
              <Icon name="check" size={19} strokeWidth={2.6} color="#ffffff" />
            </LinearGradient>
          </Touchable>
        </View>
      ) : (
        <View style={styles.row}>
          <Avatar {...face} name={me || '?'} size={30} />
          <View style={[styles.pill, { backgroundColor: theme.group }]}>
            <TextInput
              ref={field}
              accessibilityLabel={label}
              placeholder={label}
              placeholderTextColor={theme.text3}
              value={draft}
              onChangeText={setDraft}
              multiline
              style={[styles.field, GROWING, { color: theme.text }]}
            />
            <IconButton
              icon="mic"
              label="Record a voice comment"
              givesWay
              size={34}
              iconSize={19}
              reach={4}
              color={theme.text2}
              onPress={() => void take.start()}
              style={styles.mic}
            />
          </View>
          <IconButton
            icon="send"
            label="Send"
            givesWay
            size={38}
            iconSize={18}
            reach={4}
            color={canSend ? '#ffffff' : theme.text2}
            ground={canSend ? theme.primary : theme.group}
            onPress={comments.send}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  composer: { borderTopWidth: StyleSheet.hairlineWidth, paddingTop: 8 },
  error: { fontSize: 13, marginHorizontal: 16, marginBottom: 6 },
  answered: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, paddingBottom: 4 },
  answeredText: { flex: 1, fontSize: 13 },
  bold: { fontWeight: '700' },
  emojiRow: { flexGrow: 0 },
  emojis: {
    flexGrow: 1,
    justifyContent: 'space-between',
    paddingHorizontal: 18,
    paddingVertical: 4,
    gap: 14,
  },
  emoji: { fontSize: 24, lineHeight: 30 },
  take: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 16, paddingTop: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 9, paddingHorizontal: 14, paddingTop: 8 },
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    borderRadius: 21,
    paddingLeft: 15,
    paddingRight: 4,
    minHeight: 42,
  },
  field: {
    flex: 1,
    minWidth: 0,
    maxHeight: 110,
    paddingTop: 11,
    paddingBottom: 10,
    fontSize: 14.5,
    lineHeight: 20,
  },
  mic: { marginBottom: 4 },
  round: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
});
