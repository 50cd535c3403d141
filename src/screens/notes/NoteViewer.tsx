import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Animated,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  View,
  type GestureResponderEvent,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { noteScene } from '#/art/notes/catalogue';
import { IconButton } from '#/components/IconButton';
import { Icon } from '#/components/icons/Icon';
import type { ScreenRect } from '#/components/measure';
import { useGrowFromRect } from '#/components/motion/useGrowFromRect';
import { NoteCard } from '#/components/note/NoteCard';
import { PopupModal } from '#/components/overlay/AppModal';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useOpening } from '#/components/page/useOpening';
import { Avatar } from '#/components/person/Avatar';
import { Touchable } from '#/components/Touchable';
import type { UserNote } from '#/contract/notes';
import { TAB_H } from '#/lib/brand';
import { createDoubleTap, tappedAt } from '#/lib/doubleTap';
import { isWithin } from '#/lib/isWithin';
import { useNewLook } from '#/lib/newLooks';
import { bgStops } from '#/lib/stories/storyBackgrounds';
import { frosted } from '#/platform/clip';
import { GROWING } from '#/platform/textField';
import { useFrameSize } from '#/platform/window';
import { AdminShieldButton } from '../moderation/AdminShieldButton';
import { NoteText, NoteVoice } from './noteContent';
import { LIKED, LikedMark, NoteHeart } from './NoteHeart';
import { useNoteReply } from './useNoteReply';

export interface NoteViewerProps {
  open: boolean;
  onClose: () => void;
  note: UserNote | null;
  token: string;
  /** The reader's username. */
  me: string;
  liked: boolean;
  onToggleLike: () => void;
  /** The second tap of a double tap on the bubble has landed here: the note is liked instead of read. */
  onQuickDouble: () => void;
  onReplied: () => void;
  origin: ScreenRect | null;
  closeOrigin: ScreenRect | null;
  measureClose: (answer: (rect: ScreenRect | null) => void) => void;
  /** The note has shrunk into its author's face. */
  onSwallowed: () => void;
}

const QUICK_MS = 420;

/** Somebody's note, to read or hear, to like and to answer. */
export function NoteViewer(props: NoteViewerProps) {
  const { open, onClose, note, origin, closeOrigin, measureClose, onSwallowed } = props;
  const cardWidth = Math.min(300, useFrameSize().width - 90);
  const opening = useOpening(open);
  const { mounted, ...growing } = useGrowFromRect({
    open,
    origin,
    closeOrigin,
    measureClose,
    restW: cardWidth,
    onClosed: onSwallowed,
  });
  if (!mounted || !note) return null;
  return (
    <PopupModal onRequestClose={onClose} takesSecondTap>
      <Viewer key={opening} {...props} note={note} {...growing} cardWidth={cardWidth} />
    </PopupModal>
  );
}

type Growing = Omit<ReturnType<typeof useGrowFromRect>, 'mounted'>;

interface ViewerProps extends NoteViewerProps, Growing {
  note: UserNote;
  cardWidth: number;
}

function Viewer({
  boxRef,
  onLayout,
  cardStyle,
  backdrop,
  cardWidth,
  note,
  open,
  liked,
  onToggleLike,
  ...props
}: ViewerProps) {
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const author = useNewLook(note.author);
  const opened = useRef(0);
  useEffect(() => {
    opened.current = Date.now();
  }, []);
  const [isDoubleTap] = useState(createDoubleTap);
  const [hearts, setHearts] = useState(0);
  const reply = useNoteReply({ ...props, note, open });

  function beside() {
    if (isWithin(QUICK_MS, opened.current)) props.onQuickDouble();
    else props.onClose();
  }
  function tapCard(event: GestureResponderEvent) {
    if (!isDoubleTap(tappedAt(event))) return;
    setHearts((count) => count + 1);
    if (!liked) onToggleLike();
  }
  function pressHeart() {
    if (!liked) setHearts((count) => count + 1);
    onToggleLike();
  }

  return (
    <View style={[styles.page, { paddingBottom: keyboard }]}>
      <Animated.View style={[styles.dim, { opacity: backdrop }]} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close"
        onPress={beside}
        style={styles.beside}
      />
      <View style={[styles.block, { paddingBottom: insets.bottom + TAB_H + 16 }]}>
        <Animated.View style={[styles.author, { opacity: backdrop }]}>
          <Avatar
            name={author.name}
            size={30}
            avatarKind={author.avatar_kind}
            avatarRef={author.avatar_ref}
            ring={author.ring}
          />
          <Text accessibilityRole="header" style={styles.username}>
            {author.username}
          </Text>
          <AdminShieldButton
            target={author.user_id ? { ...author, kind: 'note', id: author.user_id } : null}
          />
        </Animated.View>
        <Animated.View ref={boxRef} collapsable={false} onLayout={onLayout} style={cardStyle}>
          <Pressable accessible={false} tabIndex={-1} onPress={tapCard}>
            <Card note={note} width={cardWidth} open={open} />
            <NoteHeart trigger={hearts} size={46} style={StyleSheet.absoluteFill} />
            {liked && <LikedMark size={22} glow={6} style={styles.liked} />}
          </Pressable>
        </Animated.View>
        {reply.status !== '' && (
          <Text accessibilityLiveRegion="polite" style={styles.status}>
            {reply.status}
          </Text>
        )}
        <ReplyRow backdrop={backdrop}>
          <IconButton
            icon={liked ? 'heart-solid' : 'heart'}
            label={liked ? 'Unlike' : 'Like'}
            size={40}
            iconSize={20}
            color={liked ? LIKED : '#fff'}
            ground="rgba(255,255,255,0.15)"
            onPress={pressHeart}
            style={frosted}
          />
          <TextInput
            accessibilityLabel="Reply"
            multiline
            value={reply.text}
            onChangeText={reply.write}
            placeholder={`Reply to ${author.name || author.username}'s note…`}
            placeholderTextColor="rgba(255,255,255,0.6)"
            style={[styles.field, GROWING, frosted]}
          />
          <Touchable
            label="Send"
            reach={4}
            disabled={!reply.ready}
            onPress={reply.send}
            style={[styles.send, !reply.ready && styles.off]}
          >
            {reply.sending ? <ActivityIndicator color="#fff" /> : <Icon name="send" size={22} color="#fff" />}
          </Touchable>
        </ReplyRow>
      </View>
    </View>
  );
}

/** Comes in from the right while the screen grows dim. */
function ReplyRow({ backdrop, children }: { backdrop: Animated.Value; children: React.ReactNode }) {
  const { width } = useFrameSize();
  const translateX = backdrop.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  return <Animated.View style={[styles.reply, { transform: [{ translateX }] }]}>{children}</Animated.View>;
}

function Card({ note, width, open }: { note: UserNote; width: number; open: boolean }) {
  const scene = noteScene(note.bg);
  const isVoice = note.kind === 'voice';
  if (scene) {
    return (
      <NoteCard sceneId={note.bg} width={width} playKey={open ? 1 : 0} text={note.text} wide={isVoice}>
        {isVoice ? (
          <NoteVoice
            note={note}
            open={open}
            ground="rgba(0,0,0,0.35)"
            ink={scene.text}
            rest={`${scene.text}55`}
          />
        ) : (
          <NoteText note={note} on={scene} />
        )}
      </NoteCard>
    );
  }
  return (
    <LinearGradient
      colors={bgStops(note.bg)}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={[styles.plain, { width }]}
    >
      {isVoice ? (
        <NoteVoice
          note={note}
          open={open}
          ground="rgba(255,255,255,0.25)"
          ink="#fff"
          rest="rgba(255,255,255,0.35)"
        />
      ) : (
        <ScrollView showsVerticalScrollIndicator={false} style={styles.scroll}>
          <NoteText note={note} on={null} />
        </ScrollView>
      )}
    </LinearGradient>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  dim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.65)', pointerEvents: 'none' },
  beside: { flex: 1 },
  block: { alignItems: 'center', paddingHorizontal: 20 },
  author: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 12 },
  username: { color: '#fff', fontSize: 14, fontWeight: '700' },
  liked: { top: 10, right: 12 },
  status: { marginTop: 10, color: '#fff', fontSize: 12, fontWeight: '600', textAlign: 'center' },
  reply: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', gap: 10, marginTop: 16 },
  field: {
    flex: 1,
    minWidth: 0,
    maxHeight: 110,
    borderRadius: 22,
    paddingHorizontal: 16,
    paddingVertical: 11,
    backgroundColor: 'rgba(255,255,255,0.15)',
    color: '#fff',
    fontSize: 14,
  },
  send: { padding: 6 },
  off: { opacity: 0.4 },
  plain: {
    minHeight: 140,
    maxHeight: 320,
    borderRadius: 20,
    overflow: 'hidden',
    padding: 20,
    gap: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  scroll: { flexGrow: 0, alignSelf: 'stretch' },
});
