import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { VoiceNoteBar } from '#/components/voice/VoiceNoteBar';
import type { CommentTranscript, PostComment } from '#/contract/comments';
import type { CommentsApi } from '#/lib/comments/adapters';
import type { CommentItem } from '#/lib/comments/threads';
import { errorText } from '#/lib/errorText';
import { mediaUrl } from '#/media';

interface Props {
  /** Without its recording while that is on the way. */
  comment: CommentItem;
  token: string;
  transcribe: CommentsApi['transcribe'];
  onTranscribed: (id: string, transcript: CommentTranscript) => void;
}

const needsEnglish = ({
  auto_caption,
  auto_caption_lang: lang,
  auto_caption_translated,
}: CommentTranscript) => Boolean(auto_caption && lang && lang !== 'en' && !auto_caption_translated);

/** A spoken comment with its words, in English too. */
export function VoiceCommentBubble({ comment, token, transcribe, onTranscribed }: Props) {
  const theme = useTheme();
  const [busy, setBusy] = useState(false);
  const [inEnglish, setInEnglish] = useState(false);
  const [error, setError] = useState('');
  const { id, media_id, duration_s, auto_caption: words, auto_caption_translated: english } = comment;

  async function ask(): Promise<CommentTranscript> {
    const reply = await transcribe(token, id);
    onTranscribed(id, reply);
    return reply;
  }
  async function press() {
    if (busy) return;
    if (words && !needsEnglish(comment)) return setInEnglish(!inEnglish);
    setBusy(true);
    setError('');
    try {
      const reply = await ask();
      if (words) setInEnglish(Boolean(reply.auto_caption_translated));
      else if (!reply.auto_caption) setError('No words were heard in it');
      else if (needsEnglish(reply)) ask().catch(() => undefined);
    } catch (failure) {
      if (!words) setError(errorText(failure, "Couldn't turn that into words — try again"));
    } finally {
      setBusy(false);
    }
  }

  const shown = inEnglish && english ? english : words;
  const label = busy ? (words ? 'Translating…' : 'Transcribing…') : labelOf(comment, inEnglish);
  return (
    <View style={styles.bubble}>
      <VoiceNoteBar
        t={{ ...theme, fill: theme.group }}
        uri={media_id && mediaUrl(media_id)}
        durationSec={duration_s || 0}
        seed={comment._key ?? media_id}
      />
      {!!shown && <Text style={[styles.words, { color: theme.text2 }]}>{shown}</Text>}
      {!!error && <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>}
      {!media_id && (
        <View style={styles.button}>
          <Icon name="mic" size={13} color={theme.text2} />
          <Text style={[styles.label, { color: theme.text2 }]}>Voice note · sending…</Text>
        </View>
      )}
      {media_id && label && (
        <Touchable disabled={busy} reach={8} onPress={() => void press()} style={styles.button}>
          {busy ? (
            <ActivityIndicator size="small" color={theme.text2} style={styles.spinner} />
          ) : (
            <Icon name="globe" size={13} color={theme.text2} />
          )}
          <Text style={[styles.label, { color: theme.text2 }]}>{label}</Text>
        </Touchable>
      )}
    </View>
  );
}

function labelOf(comment: PostComment, inEnglish: boolean): string | null {
  if (!comment.auto_caption) return 'Transcribe';
  if (comment.auto_caption_translated) return inEnglish ? 'Show original' : 'Show in English';
  return needsEnglish(comment) ? 'Show in English' : null;
}

const styles = StyleSheet.create({
  bubble: { marginTop: 6, alignItems: 'flex-start' },
  words: { fontSize: 13.5, lineHeight: 19, fontStyle: 'italic', marginTop: 6 },
  error: { fontSize: 12.5, marginTop: 5 },
  button: { flexDirection: 'row', alignItems: 'center', gap: 5, marginTop: 6 },
  spinner: { transform: [{ scale: 0.65 }], width: 13, height: 13 },
  label: { fontSize: 12, fontWeight: '600' },
});
