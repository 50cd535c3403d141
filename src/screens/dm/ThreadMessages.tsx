import { useCallback, useEffect, useMemo, useState, type RefObject } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AlbumGallery } from '#/components/chat/AlbumGallery';
import { ChatMediaViewer, type ViewerItem } from '#/components/chat/ChatMediaViewer';
import { usePill } from '#/components/chat/colors';
import { FlyingBubbles } from '#/components/chat/FlyingBubbles';
import { LikersSheet } from '#/components/chat/LikersSheet';
import { FIRST_ROWS } from '#/components/chat/ListCell';
import { MessageList, type ListHandle } from '#/components/chat/MessageList';
import type { MessageShot } from '#/components/chat/ReactionBar';
import { useAlbumRows } from '#/components/chat/useAlbumRows';
import { useAfter } from '#/components/useAfter';
import { useToday } from '#/components/useTimed';
import type { SharedVoicePost } from '#/contract/chat';
import type { MomentPost } from '#/contract/moments';
import { findAlbum, type AlbumRow } from '#/lib/chat/albums';
import type { ChatRow, DirectChat } from '#/lib/chat/conversation/types';
import { peerName } from '#/lib/chat/convo';
import { gapLabels } from '#/lib/chat/times';
import type { Person } from '#/lib/person';
import { reportTiming } from '#/lib/sendTiming';
import { useStore } from '#/lib/store';
import { stopActivePlayback } from '#/lib/voice/audio';
import { useRowPlayer } from '#/lib/voice/rowPlayer';
import { hideKeyboard } from '#/platform/keyboard';
import { MomentPostScreen } from '../moments/MomentPostScreen';
import { VoicePostModal } from '../voice/VoicePostModal';
import type { RowActs } from './acts';
import { Bubble } from './bubble/Bubble';
import { QuotedStrip } from './bubble/Quotes';
import { MessageMenu } from './MessageMenu';
import { MessageRow } from './MessageRow';
import { SeenReceipt } from './SeenReceipt';
import { TypingTail } from './TypingTail';

interface Props {
  chat: DirectChat;
  open: boolean;
  token: string;
  meUsername: string;
  list: RefObject<ListHandle | null>;
  /** The colour of words on the chat's background. */
  faint: string;
  onOpenProfile: (person: Person) => void;
}

/** The page has slid in by then: until then only the first rows are drawn. */
const ALL_AFTER_MS = 220;
const FLASH = { after: 370, ms: 900 };

/** The messages of a chat of two, and what opens over them. */
export function ThreadMessages({ chat, open, token, meUsername, list, faint, onOpenProfile }: Props) {
  const all = useStore(chat, (state) => state.rows);
  const loaded = useStore(chat, ({ phase }) => phase === 'loaded');
  const peer = useStore(chat, ({ head }) => peerName(head.peer));
  const pill = usePill();
  const player = useRowPlayer(all);
  const complete = useAfter(ALL_AFTER_MS) && open;
  const [shot, setShot] = useState<MessageShot | null>(null);
  const [viewed, setViewed] = useState<ViewerItem | null>(null);
  const [album, setAlbum] = useState<string | null>(null);
  const [post, setPost] = useState<SharedVoicePost | null>(null);
  const [moment, setMoment] = useState<MomentPost | null>(null);
  const [likesOf, setLikesOf] = useState<string | null>(null);
  const [target, setTarget] = useState<{ id: string } | null>(null);
  const flashed = useFlashed(target);

  const rows = useAlbumRows(all);
  const newestFirst = useMemo(() => [...rows].reverse(), [rows]);
  const today = useToday();
  const gaps = useMemo(() => gapLabels(newestFirst, today), [newestFirst, today]);
  const drawn = useMemo(
    () => (complete ? newestFirst : newestFirst.slice(0, FIRST_ROWS)),
    [newestFirst, complete],
  );

  useEffect(() => {
    if (open) return;
    void player.stop();
    stopActivePlayback();
  }, [open, player]);

  const acts = useMemo(
    (): RowActs => ({
      chat,
      player,
      hold(held) {
        hideKeyboard();
        setShot(held);
      },
      showLikes: setLikesOf,
      jumpTo: (id) => list.current?.toRow(id, () => setTarget({ id })),
      view: setViewed,
      openAlbum: ({ key }) => setAlbum(key),
      openPost(shared) {
        stopActivePlayback();
        setPost(shared);
      },
      openMoment: setMoment,
      openUser(person) {
        hideKeyboard();
        stopActivePlayback(450);
        onOpenProfile(person);
      },
    }),
    [chat, player, list, onOpenProfile],
  );
  const renderRow = useCallback(
    ({ item }: { item: AlbumRow }) => (
      <MessageRow
        row={item}
        acts={acts}
        peerName={peer}
        gap={gaps.get(item._key)}
        flash={item.id === flashed}
      />
    ),
    [acts, peer, gaps, flashed],
  );
  const liked = all.find(({ id }) => id === likesOf);
  return (
    <>
      <MessageList
        ref={list}
        rows={drawn}
        renderRow={renderRow}
        below={<Below acts={acts} newest={newestFirst[0]} faint={faint} />}
        empty={
          loaded && (
            <Text style={[styles.empty, { color: faint }, pill && [styles.emptyPill, pill]]}>
              No messages yet. Say hi 👋
            </Text>
          )
        }
        padding={styles.list}
        onNearOldest={() => complete && void chat.loadOlder()}
        onMoving={chat.setMoving}
        onRefresh={chat.refresh}
        onScrollJump={(from, to) =>
          reportTiming(token, 'scrolljump', { from: Math.round(from), to: Math.round(to) })
        }
      />
      <MessageMenu chat={chat} shot={shot} onClose={() => setShot(null)} />
      <LikersSheet
        likes={liked?.likes}
        onClose={() => setLikesOf(null)}
        onOpenProfile={acts.openUser}
        onRemoveMine={() => liked && chat.react(liked, null)}
      />
      {post && (
        <VoicePostModal
          id={post.id}
          initial={post}
          token={token}
          me={meUsername}
          onClose={() => setPost(null)}
          onOpenUser={acts.openUser}
        />
      )}
      <MomentPostScreen
        open={moment !== null}
        post={moment}
        fromChat
        token={token}
        me={meUsername}
        onClose={() => setMoment(null)}
        onOpenUser={acts.openUser}
      />
      <AlbumGallery album={findAlbum(rows, album)} onClose={() => setAlbum(null)} />
      <ChatMediaViewer item={viewed} onClose={() => setViewed(null)} />
    </>
  );
}

/** The id of a quoted message that the user jumped to: it swells for a moment once the list is there. */
function useFlashed(target: { id: string } | null): string | null {
  const [flashed, setFlashed] = useState<string | null>(null);
  useEffect(() => {
    if (!target) return undefined;
    const timers = [
      setTimeout(() => setFlashed(target.id), FLASH.after),
      setTimeout(() => setFlashed(null), FLASH.after + FLASH.ms),
    ];
    return () => {
      timers.forEach(clearTimeout);
      setFlashed(null);
    };
  }, [target]);
  return flashed;
}

/** Below the newest message: what flies there, whether it was seen, and who writes. */
function Below({ acts, newest, faint }: { acts: RowActs; newest: ChatRow | undefined; faint: string }) {
  const { chat } = acts;
  const typist = useStore(chat, ({ head }) => (head.block ? null : head.peer.user_id));
  return (
    <>
      <FlyingBubbles
        flying={chat.flying}
        render={(row) => (
          <View style={styles.flying}>
            {row.reply && <QuotedStrip chat={chat} quote={row.reply} mine />}
            <Bubble row={row} acts={acts} />
          </View>
        )}
      />
      <SeenReceipt chat={chat} newest={newest} color={faint} />
      <TypingTail userId={typist} />
    </>
  );
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: 14, paddingVertical: 14 },
  empty: { marginTop: 40, fontSize: 13, textAlign: 'center' },
  emptyPill: { alignSelf: 'center', paddingHorizontal: 12, paddingVertical: 6 },
  flying: { marginBottom: 6 },
});
