import { useCallback, useMemo, useState, type RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { AlbumGallery } from '#/components/chat/AlbumGallery';
import { ChatMediaViewer, type ViewerItem } from '#/components/chat/ChatMediaViewer';
import { FlyingBubbles } from '#/components/chat/FlyingBubbles';
import { LikersSheet } from '#/components/chat/LikersSheet';
import { MessageList, type ListHandle } from '#/components/chat/MessageList';
import type { MessageShot } from '#/components/chat/ReactionBar';
import { useAlbumRows } from '#/components/chat/useAlbumRows';
import { Empty } from '#/components/page/Empty';
import { useToday } from '#/components/useTimed';
import { findAlbum, type AlbumRow } from '#/lib/chat/albums';
import type { ChatRow, GroupChat } from '#/lib/chat/conversation/types';
import type { Peer } from '#/lib/chat/convo';
import { gapLabels } from '#/lib/chat/times';
import type { Person } from '#/lib/person';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { useRowPlayer } from '#/lib/voice/rowPlayer';
import { hideKeyboard } from '#/platform/keyboard';
import { GroupBubble } from './GroupBubble';
import { GroupQuote } from './GroupQuote';
import { GroupRow, type RowActs } from './GroupRow';
import { MessageMenu } from './MessageMenu';
import { seenBy } from './seenBy';

interface Props {
  chat: GroupChat;
  /** Of the signed-in user. */
  me: Peer;
  list: RefObject<ListHandle | null>;
  onOpenUser: (person: Person) => void;
}

/** The messages of a group, and what opens over them. */
export function GroupMessages({ chat, me, list, onOpenUser }: Props) {
  const all = useStore(chat, (state) => state.rows);
  const phase = useStore(chat, (state) => state.phase);
  const members = useStore(chat, ({ head }) => head.members);
  const player = useRowPlayer(all);
  const [shot, setShot] = useState<MessageShot | null>(null);
  const [viewed, setViewed] = useState<ViewerItem | null>(null);
  const [album, setAlbum] = useState<string | null>(null);
  const [likesOf, setLikesOf] = useState<string | null>(null);

  const rows = useAlbumRows(all);
  const newestFirst = useMemo(() => [...rows].reverse(), [rows]);
  const today = useToday();
  const gaps = useMemo(() => gapLabels(newestFirst, today), [newestFirst, today]);
  const seen = useMemo(() => seenBy(rows, members, me.user_id), [rows, members, me.user_id]);

  const acts = useMemo(
    (): RowActs => ({
      chat,
      player,
      reply: chat.reply,
      hold(held) {
        hideKeyboard();
        setShot(held);
      },
      showLikes: setLikesOf,
      jumpTo(id) {
        if (!list.current?.toRow(id)) showToast('That message is further up — scroll up to load it', 1_800);
      },
      view: setViewed,
      openAlbum: ({ key }) => setAlbum(key),
      openUser: onOpenUser,
    }),
    [chat, player, list, onOpenUser],
  );
  const renderRow = useCallback(
    ({ item, index }: { item: AlbumRow; index: number }) => (
      <GroupRow
        row={item}
        acts={acts}
        gap={gaps.get(item._key)}
        starts={!isOneRun(newestFirst[index + 1], item)}
        ends={!isOneRun(item, newestFirst[index - 1])}
        seen={seen.get(item._key)}
      />
    ),
    [acts, gaps, seen, newestFirst],
  );
  const liked = all.find(({ id }) => id === likesOf);
  return (
    <>
      <MessageList
        ref={list}
        rows={newestFirst}
        renderRow={renderRow}
        below={<Flying chat={chat} acts={acts} newest={newestFirst[0]} />}
        empty={phase === 'empty' && <Empty loading />}
        onNearOldest={() => void chat.loadOlder()}
        onMoving={chat.setMoving}
      />
      <MessageMenu
        shot={shot}
        onClose={() => setShot(null)}
        onReply={chat.reply}
        onUnsend={chat.unsend}
        onReact={chat.react}
      />
      <LikersSheet
        likes={liked?.likes}
        onClose={() => setLikesOf(null)}
        onOpenProfile={onOpenUser}
        onRemoveMine={() => liked && chat.react(liked, null)}
      />
      <AlbumGallery album={findAlbum(rows, album)} onClose={() => setAlbum(null)} />
      <ChatMediaViewer item={viewed} onClose={() => setViewed(null)} />
    </>
  );
}

/** Whether two messages that follow each other are by the same person. */
function isOneRun(older: ChatRow | undefined, newer: ChatRow | undefined): boolean {
  if (!older || !newer || older.kind === 'system' || newer.kind === 'system') return false;
  if (older.from !== newer.from) return false;
  return older.from === 'me' || older.sender?.user_id === newer.sender?.user_id;
}

interface FlyingProps {
  chat: GroupChat;
  acts: RowActs;
  newest: ChatRow | undefined;
}

function Flying({ chat, acts, newest }: FlyingProps) {
  const apart = newest?.from !== 'me';
  return (
    <FlyingBubbles
      flying={chat.flying}
      render={(row) => (
        <View style={[styles.flying, apart && styles.apart]}>
          {row.reply && <GroupQuote quote={row.reply} mine onPress={() => undefined} />}
          <GroupBubble
            row={row}
            player={acts.player}
            onView={acts.view}
            onAlbum={acts.openAlbum}
            onRetry={chat.retry}
          />
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({
  flying: { marginTop: 4, alignItems: 'flex-end' },
  apart: { marginTop: 10 },
});
