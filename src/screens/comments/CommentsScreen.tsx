import { useEffect, useLayoutEffect, useMemo, useRef, useState, type RefObject } from 'react';
import { StyleSheet, Text, View, type FlatList } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '#/components/IconButton';
import { dropLift, liftFor, type SheetUp } from '#/components/motion/cardLift';
import { Confirm } from '#/components/overlay/Confirm';
import { COMPOSER_GAP, useKeyboardHeight } from '#/components/page/keyboard';
import { useStoryRingStatus } from '#/components/person/useStoryRingStatus';
import { DraggableSheet } from '#/components/sheets/DraggableSheet';
import { useTheme } from '#/components/theme';
import { useOnSwitch } from '#/components/useOnSwitch';
import { VOICE_COMMENTS, type CommentsApi } from '#/lib/comments/adapters';
import { postName } from '#/lib/comments/leftComments';
import type { CommentItem } from '#/lib/comments/threads';
import type { Person } from '#/lib/person';
import { useFrameSize } from '#/platform/window';
import { CommentActionMenu } from './CommentActionMenu';
import { CommentComposer } from './CommentComposer';
import { CommentLines } from './CommentLines';
import type { CommentActions } from './CommentRow';
import { useComments, type Comments } from './useComments';

interface Props {
  open: boolean;
  /** `name`: what it is called elsewhere, if not by its handle. */
  post: { id: string; handle: string; caption?: string; name?: string };
  token: string;
  /** The reader's username. */
  me: string;
  onClose: () => void;
  onCountChange?: (count: number) => void;
  onOpenProfile: (person: Person) => void;
  /** Voices when absent. */
  api?: CommentsApi;
  /** Stays in view above the sheet. */
  anchorRef?: RefObject<View | null>;
  /** Room above that card. */
  anchorPad?: number;
}

const HEIGHT = 0.93;
const ANCHORED = 0.6;
const SCROLL_WAIT_MS = 30;
/** A longer list can't scroll to its end, as it measures rows only when it draws them. */
const LONG = 40;

/** The comments of a post. From its first opening on it keeps them, and what was begun in the composer. */
export function CommentsScreen(props: Props) {
  const { open, token, post, api = VOICE_COMMENTS } = props;
  const [wasOpened, setWasOpened] = useState(open);
  if (open && !wasOpened) setWasOpened(true);
  return wasOpened ? <OpenedComments key={`${token} ${post.id}`} {...props} api={api} /> : null;
}

function OpenedComments({ open, post, token, me, onClose, api, ...props }: Props & { api: CommentsApi }) {
  const { anchorRef, anchorPad = 0, onCountChange, onOpenProfile } = props;
  const list = useRef<FlatList>(null);
  const [fromEnd, setFromEnd] = useState(false);
  const toEnd = () => {
    const isLong = comments.lines.length > LONG;
    if (isLong) setFromEnd(true);
    setTimeout(() => {
      if (isLong || fromEnd) list.current?.scrollToOffset({ offset: 0, animated: true });
      else list.current?.scrollToEnd({ animated: true });
    }, SCROLL_WAIT_MS);
  };
  const kind = api.kind ?? 'comment_voice';
  const word = kind === 'comment_moment' ? 'Moment' : 'voice';
  const name = post.name ?? postName(post.handle, word, post.handle === me, post.caption);
  const comments = useComments({
    token,
    postId: post.id,
    name,
    me,
    api,
    open,
    onCountChange,
    onWritten: toEnd,
  });
  useOnSwitch(open, () => {
    if (open) setFromEnd(false);
  });
  /** In a list that is held at its end, opened replies push up what is above them: scrolls back to this line. */
  const keepInSight = (line: string) => {
    const keep = () => {
      const { lines } = latest.current.comments;
      const index = lines.length - 1 - lines.findIndex(({ key }) => key === line);
      list.current?.scrollToIndex({ index, viewPosition: 1, animated: false });
    };
    if (fromEnd) setTimeout(keep, SCROLL_WAIT_MS);
  };
  const toggleReplies = (thread: string) => {
    comments.toggleReplies(thread);
    keepInSight(thread);
  };
  const moreReplies = (thread: string) => {
    const { lines } = comments;
    const last = lines[lines.findIndex((line) => line.kind === 'more' && line.thread === thread) - 1];
    comments.moreReplies(thread);
    if (last) keepInSight(last.key);
  };
  const [held, setHeld] = useState<CommentItem | null>(null);
  const [deleting, setDeleting] = useState<CommentItem | null>(null);
  const lift = useLift(open, anchorRef, anchorPad);

  const latest = useRef({ comments, onOpenProfile, toggleReplies, moreReplies });
  useLayoutEffect(() => {
    latest.current = { comments, onOpenProfile, toggleReplies, moreReplies };
  });
  const actions = useMemo(
    (): CommentActions => ({
      token,
      transcribe: api.transcribe,
      onAnswer: (item) => latest.current.comments.answer(item),
      onLike: (item) => latest.current.comments.toggleLike(item),
      onDelete: setDeleting,
      onMenu: setHeld,
      onOpenProfile: (person) => latest.current.onOpenProfile(person),
      onTranscribed: (id, transcript) => latest.current.comments.merge(id, transcript),
      onReplies: (thread) => latest.current.toggleReplies(thread),
      onMoreReplies: (thread) => latest.current.moreReplies(thread),
    }),
    [token, api],
  );

  const share = anchorRef ? ANCHORED : HEIGHT;
  return (
    <>
      <DraggableSheet
        open={open}
        onClose={onClose}
        onOpening={lift}
        onClosing={dropLift}
        partial={share}
        full={share}
        keyboardAware
        scrim={anchorRef ? 0.12 : 0.6}
      >
        <Content
          comments={comments}
          actions={actions}
          list={list}
          fromEnd={fromEnd}
          me={me}
          handle={post.handle}
          onClose={onClose}
        />
      </DraggableSheet>
      <CommentActionMenu
        item={open ? held : null}
        kind={kind}
        onClose={() => setHeld(null)}
        onAnswer={comments.answer}
        onDelete={setDeleting}
      />
      <Confirm
        open={open && deleting !== null}
        title="Delete this comment?"
        confirmLabel="Delete"
        destructive
        onCancel={() => setDeleting(null)}
        onConfirm={() => {
          setDeleting(null);
          if (deleting) void comments.remove(deleting);
        }}
      />
    </>
  );
}

/** The returned function keeps the post's card in sight above the sheet that opens. */
function useLift(open: boolean, anchorRef: Props['anchorRef'], pad: number): (sheet: SheetUp) => void {
  const insets = useSafeAreaInsets();
  const frame = useFrameSize();
  useEffect(() => (open ? dropLift : undefined), [open]);
  return (sheet) => {
    const band = { top: insets.top + 6, bottom: (1 - ANCHORED) * frame.height - 6, pad };
    if (anchorRef) void liftFor(anchorRef.current, band, sheet);
  };
}

interface ContentProps {
  comments: Comments;
  actions: CommentActions;
  list: RefObject<FlatList | null>;
  fromEnd: boolean;
  me: string;
  handle: string;
  onClose: () => void;
}

function Content({ comments, actions, list, fromEnd, me, handle, onClose }: ContentProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const rings = useStoryRingStatus(actions.token, comments.people);
  const space = keyboard > 0 ? COMPOSER_GAP : Math.max(insets.bottom, 16) + COMPOSER_GAP;
  return (
    <View style={[styles.content, { paddingBottom: space }]}>
      <View style={styles.header}>
        <IconButton
          icon="close"
          label="Close"
          givesWay
          size={34}
          iconSize={16}
          reach={6}
          ground={theme.group}
          onPress={onClose}
        />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Comments
        </Text>
        <View style={styles.balance} />
      </View>
      <CommentLines
        list={list}
        lines={comments.lines}
        standing={comments.standing}
        fromEnd={fromEnd}
        actions={actions}
        rings={rings}
      />
      <CommentComposer comments={comments} me={me} handle={handle} />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 14, paddingBottom: 8 },
  title: { flex: 1, fontSize: 16.5, fontWeight: '700', textAlign: 'center' },
  balance: { width: 34 },
});
