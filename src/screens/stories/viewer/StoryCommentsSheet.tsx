import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, TextInput, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { Confirm } from '#/components/overlay/Confirm';
import { Empty } from '#/components/page/Empty';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import type { PostComment } from '#/contract/comments';
import { keyOf, threadsOf } from '#/lib/comments/threads';
import { errorText } from '#/lib/errorText';
import type { Person } from '#/lib/person';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import { keepsWriting } from '#/platform/focus';
import { GROWING } from '#/platform/textField';
import { written } from '#/shared/written';
import { CommentRow, type CommentActions } from './CommentRow';
import { NOTHING, useComments, useSaying } from './useComments';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  storyId: string;
  onOpenUser?: (person: Person) => void;
}

const TOLD_MS = 4_000;

/** What people say about a story, with answers one level deep. */
export function StoryCommentsSheet({ open, onClose, token, storyId, onOpenUser }: Props) {
  const { remove, ...talk } = useComments(token, storyId, open);
  const [deleting, setDeleting] = useState<PostComment | null>(null);

  async function erase(comment: PostComment) {
    setDeleting(null);
    await remove(comment).catch((error: unknown) =>
      showToast(errorText(error, 'Could not delete the comment')),
    );
    await talk.reload();
  }
  return (
    <>
      <Sheet open={open} onClose={onClose} title="Comments" tall>
        <Comments
          key={storyId}
          about={`story comment ${token} ${storyId}`}
          {...talk}
          onOpenUser={onOpenUser}
          onDelete={setDeleting}
        />
      </Sheet>
      <Confirm
        open={open && deleting !== null}
        title="Delete this comment?"
        message="This can't be undone."
        confirmLabel="Delete"
        destructive
        onCancel={() => setDeleting(null)}
        onConfirm={() => deleting && void erase(deleting)}
      />
    </>
  );
}

type CommentsProps = Omit<CommentActions, 'onReply'> &
  Omit<ReturnType<typeof useComments>, 'remove'> & { about: string };

function Comments({
  about,
  comments,
  isMissed,
  isSending,
  send: sendWords,
  reload,
  isThere,
  ...actions
}: CommentsProps) {
  const theme = useTheme();
  const { saying, say, write } = useSaying(true, about);
  const { text, answered, tried } = saying;
  const answer = (to: PostComment | null) => say((now) => ({ ...now, answered: to }));
  const startHere = usePlace(about);
  const threads = threadsOf(comments ?? []);
  const canSend = written(text) !== '' && !isSending;

  const isSeen = tried !== null && comments?.some(({ client_id }) => client_id === tried.key) === true;
  useEffect(() => {
    if (!isSeen) return;
    say((now) => {
      const isAsItWas =
        now.tried?.text === now.text.trim() && now.tried.parentId === (now.answered?.id ?? null);
      return isAsItWas ? NOTHING : { ...now, tried: now.tried && { ...now.tried, isWanted: true } };
    });
  }, [isSeen, say]);

  async function send() {
    if (!canSend) return;
    const isStillHere = startHere();
    const { tried: now, sent } = sendWords(saying);
    say((held) => ({ ...held, tried: { ...now, isWanted: true } }));
    try {
      await sent;
      // What was typed or chosen since stays.
      say((held) => ({
        text: held.text === text ? '' : held.text,
        answered: held.answered === answered ? null : held.answered,
        tried: null,
      }));
      await reload();
    } catch (error) {
      const reason = errorText(error, 'Could not send your comment');
      const isHere = isStillHere();
      // The words stay in the field, also for the next opening. An answer to a comment that was deleted becomes a
      // comment of its own.
      say((held) => ({
        ...held,
        answered: held.answered && isThere(held.answered) ? held.answered : null,
        tried: isHere ? now : { ...now, isWanted: true },
      }));
      if (isHere) showToast(reason);
      else showToast(`Your comment on a story isn't posted: ${reason}`, TOLD_MS);
    }
  }
  const label = answered ? `Reply to ${answered.author.username}…` : 'Add a comment…';
  return (
    <View style={styles.content}>
      <ScrollView keyboardShouldPersistTaps="handled" style={styles.list}>
        {!comments && <Empty loading />}
        {comments && threads.length === 0 && (
          <Empty>{isMissed ? "The comments couldn't be loaded." : 'No comments yet.'}</Empty>
        )}
        {threads.map(({ top, replies }) => (
          <View key={keyOf(top)}>
            <CommentRow comment={top} {...actions} onReply={answer} />
            {replies.map((reply) => (
              <CommentRow key={keyOf(reply)} comment={reply} {...actions} />
            ))}
          </View>
        ))}
      </ScrollView>
      <View {...keepsWriting} style={styles.composer}>
        <View style={[styles.pill, { backgroundColor: theme.group }]}>
          <TextInput
            accessibilityLabel={label}
            placeholder={label}
            placeholderTextColor={theme.text3}
            value={text}
            onChangeText={write}
            multiline
            style={[styles.field, GROWING, { color: theme.text }]}
          />
          {answered && (
            <IconButton
              icon="close"
              label="Don’t reply"
              size={32}
              iconSize={16}
              reach={6}
              color={theme.text2}
              onPress={() => answer(null)}
            />
          )}
        </View>
        <IconButton
          icon="send"
          label="Send"
          iconSize={22}
          color={theme.primary}
          disabled={!canSend}
          onPress={() => void send()}
          style={!canSend && styles.dimmed}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flexShrink: 1, paddingHorizontal: 4 },
  list: { minHeight: 220, maxHeight: 360 },
  composer: { flexDirection: 'row', alignItems: 'flex-end', gap: 4, paddingTop: 10 },
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 22,
    paddingLeft: 16,
    paddingRight: 6,
  },
  field: { flex: 1, minWidth: 0, minHeight: 44, maxHeight: 110, paddingVertical: 11, fontSize: 15 },
  dimmed: { opacity: 0.4 },
});
