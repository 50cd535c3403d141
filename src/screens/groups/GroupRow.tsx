import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BubbleIn } from '#/components/chat/BubbleIn';
import type { ViewerItem } from '#/components/chat/ChatMediaViewer';
import { ChatLookContext, useChatColors } from '#/components/chat/colors';
import { GapHeader } from '#/components/chat/GapHeader';
import { LikeBadge } from '#/components/chat/LikeBadge';
import { isOneButton, messageName } from '#/components/chat/messageName';
import { MessageTouch } from '#/components/chat/MessageTouch';
import type { MessageShot } from '#/components/chat/ReactionBar';
import { Revealed } from '#/components/chat/reveal';
import { SendInset } from '#/components/chat/SendInset';
import { SwipeReply } from '#/components/chat/SwipeReply';
import { VanishOut } from '#/components/chat/VanishOut';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { GroupMember } from '#/contract/chat';
import type { AlbumRow, ChatAlbum } from '#/lib/chat/albums';
import type { GroupChat } from '#/lib/chat/conversation/types';
import { fmtClock } from '#/lib/chat/times';
import { fromLeft } from '#/lib/fromLeft';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import type { RowPlayer } from '#/lib/voice/rowPlayer';
import { GroupBubble } from './GroupBubble';
import { GroupQuote } from './GroupQuote';
import { SeenRow } from './SeenRow';

/** What rows ask of their chat. The same record for all of its life. */
export interface RowActs {
  chat: GroupChat;
  player: RowPlayer;
  reply: (row: AlbumRow) => void;
  hold: (shot: MessageShot) => void;
  showLikes: (id: string) => void;
  jumpTo: (id: string) => void;
  view: (item: ViewerItem) => void;
  openAlbum: (album: ChatAlbum) => void;
  openUser: (person: Person) => void;
}

interface Props {
  row: AlbumRow;
  acts: RowActs;
  /** The time above it. */
  gap: string | undefined;
  /** Whether it is the first, or the last, message of a run by one person. */
  starts: boolean;
  ends: boolean;
  /** Who has read up to here and no further. */
  seen: readonly GroupMember[] | undefined;
}

/** One message of a group. */
export const GroupRow = memo(function GroupRow({ row, acts, gap, starts, ends, seen }: Props) {
  const colors = useChatColors();
  // Scenes and photos are light here and dark there: lines beside the bubbles bring their own ground.
  const { ink } = useContext(ChatLookContext);
  const line = ink ? { color: ink.pillText, backgroundColor: ink.pill } : { color: colors.faint };
  const { bg } = useTheme();
  if (row.kind === 'system') {
    return (
      <View>
        <GapHeader text={gap} />
        <Text style={[styles.system, line, ink && styles.systemPill]}>{fromLeft(row.text)}</Text>
      </View>
    );
  }
  const mine = row.from === 'me';
  const liked = (row.likes?.count ?? 0) > 0;
  const settled = !row.state && !row.unsent && !row.vanishing;
  const message = (
    <SwipeReply
      onReply={() => acts.reply(row)}
      style={[styles.row, mine && styles.mine, starts && styles.starts]}
    >
      {!mine && <Face row={row} shown={ends} liked={liked} onOpen={acts.openUser} />}
      <MessageTouch
        label={messageName(row, nameOf(row))}
        whole={isOneButton(row)}
        onDoubleTap={() => settled && acts.chat.toggleLike(row)}
        onLongPress={(rect) => (settled || row.state) && acts.hold({ row, rect })}
        style={styles.touch}
      >
        {!mine && starts && (
          <Text numberOfLines={1} style={[styles.name, line, ink && styles.namePill]}>
            {row.sender?.name || row.sender?.username}
          </Text>
        )}
        {row.reply && !row.unsent && (
          <GroupQuote quote={row.reply} mine={mine} onPress={() => row.reply && acts.jumpTo(row.reply.id)} />
        )}
        <GroupBubble
          row={row}
          player={acts.player}
          onView={acts.view}
          onAlbum={acts.openAlbum}
          onRetry={acts.chat.retry}
        />
        <LikeBadge likes={row.likes} mine={mine} onPress={() => acts.showLikes(row.id)} />
      </MessageTouch>
    </SwipeReply>
  );
  return (
    <VanishOut row={row}>
      <GapHeader text={gap} />
      <Revealed time={fmtClock(row.created_at)}>
        <BubbleIn row={row} mine={mine}>
          {mine ? <SendInset row={row}>{message}</SendInset> : message}
        </BubbleIn>
        {mine && seen && <SeenRow people={seen} color={colors.pillText} ringColor={bg} ground={ink?.pill} />}
      </Revealed>
    </VanishOut>
  );
});

function nameOf({ sender }: Pick<AlbumRow, 'sender'>): string {
  return sender?.name || sender?.username || 'Somebody';
}

interface FaceProps {
  row: AlbumRow;
  /** The newest message of a run has the face beside it. */
  shown: boolean;
  liked: boolean;
  onOpen: (person: Person) => void;
}

function Face({ row: { sender }, shown, liked, onOpen }: FaceProps) {
  return (
    <View style={[styles.face, liked && styles.faceLiked]}>
      {shown && (
        <Touchable
          label={`${nameOf({ sender })}’s profile`}
          disabled={!sender?.username}
          onPress={() => sender && onOpen(sender)}
        >
          <Avatar
            name={sender?.name}
            size={28}
            avatarKind={sender?.avatar_kind}
            avatarRef={sender?.avatar_ref}
            ring={sender?.ring}
          />
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  system: { marginVertical: 8, marginHorizontal: 20, textAlign: 'center', fontSize: 12 },
  systemPill: {
    alignSelf: 'center',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 14,
    overflow: 'hidden',
  },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8, marginTop: 4 },
  starts: { marginTop: 10 },
  mine: { justifyContent: 'flex-end' },
  touch: { flexShrink: 1 },
  name: { alignSelf: 'flex-start', fontSize: 11.5, marginLeft: 12, marginBottom: 2 },
  namePill: {
    marginLeft: 4,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 9,
    overflow: 'hidden',
  },
  face: { width: 28 },
  faceLiked: { marginBottom: 8 },
});
