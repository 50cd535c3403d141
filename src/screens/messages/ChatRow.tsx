import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { opensMenu } from '#/components/opensMenu';
import { GroupAvatar } from '#/components/person/GroupAvatar';
import { OnlineDot } from '#/components/person/OnlineDot';
import { StoryAvatar } from '#/components/person/StoryAvatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { ChatPeer } from '#/contract/chat';
import { BRAND_LINE } from '#/lib/brand';
import { onOwnChanged, waitingIn } from '#/lib/chat/conversation/outbox';
import { onDraftsRead, unsavedChangeIn } from '#/lib/chat/conversation/storedDrafts';
import { groupThreadKey, threadKey } from '#/lib/chat/threadCache';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import { useStore } from '#/lib/store';
import { shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { Age } from './Age';
import { isGroup, newsIn, secondLine, titleOf, type Chat } from './chatRows';

export interface ChatRowProps {
  token: string;
  chat: Chat;
  pinned: boolean;
  /** The ring of the other person's story. */
  story?: 'new' | 'seen';
  onOpen: (chat: Chat) => void;
  onFace: (person: Person) => void;
  /** Absent where a chat has no menu. */
  onMenu?: (chat: Chat, pinned: boolean) => void;
}

const FACE = 52;
const PREVIEW_UNITS = 70;

export const ChatRow = memo(function ChatRow(props: ChatRowProps) {
  const { token, chat, pinned, story, onOpen, onFace, onMenu } = props;
  const theme = useTheme();
  const key = isGroup(chat) ? groupThreadKey(token, chat.group_id) : threadKey(token, chat.user.user_id);
  const unsent = useStore({ get: () => waitingIn(key), subscribe: onOwnChanged });
  const unsaved = useStore({ get: () => unsavedChangeIn(key), subscribe: onDraftsRead });
  const news = newsIn(chat);
  const title = titleOf(chat);
  return (
    <View>
      <Touchable
        pressedOpacity={1}
        onPress={() => onOpen(chat)}
        {...opensMenu(onMenu && (() => onMenu(chat, pinned)))}
        style={({ pressed }) => [styles.row, pressed && { backgroundColor: theme.fill }]}
      >
        {isGroup(chat) ? (
          <GroupAvatar avatarRef={chat.avatar_ref} size={FACE} />
        ) : (
          // The person's face is a button of its own above, where screen readers and keys find it beside the row.
          <View style={styles.face} />
        )}
        <View style={styles.texts}>
          <View style={styles.titleLine}>
            <Text
              numberOfLines={1}
              style={[styles.title, { color: theme.text }, news > 0 && styles.titleNew]}
            >
              {title}
            </Text>
            {pinned && <Icon name="pin" size={13} color={theme.text3} />}
            {chat.muted_msgs && <Icon name="bell-off" size={13} color={theme.text3} />}
          </View>
          <View style={styles.line}>
            <Text
              numberOfLines={1}
              style={[
                styles.preview,
                { color: theme.text2 },
                news > 0 && [styles.news, { color: theme.text }],
                (unsent || unsaved) && { color: theme.notify },
              ]}
            >
              {unsaved && !unsent ? notChanged(unsaved) : secondLine(chat, unsent)}
            </Text>
            <Text style={[styles.age, { color: theme.text2 }]}>
              {'  ·  '}
              <Age at={chat.last_at} />
            </Text>
          </View>
        </View>
        {news > 0 && (
          <LinearGradient colors={BRAND_LINE} start={TOP_LEFT} end={BOTTOM_RIGHT} style={styles.badge}>
            <Text style={styles.count}>{news > 99 ? '99+' : news}</Text>
          </LinearGradient>
        )}
      </Touchable>
      {!isGroup(chat) && (
        <PeerFace
          peer={chat.user}
          title={title}
          story={story}
          ground={theme.card}
          onPress={() => onFace(chat.user)}
        />
      )}
    </View>
  );
});

const notChanged = (words: string) => `Not changed: ${shorten(gifPreviewText(words), PREVIEW_UNITS)}`;

interface FaceProps extends Pick<ChatRowProps, 'story'> {
  peer: ChatPeer;
  title: string;
  ground: string;
  onPress: () => void;
}

function PeerFace({ peer, title, story, ground, onPress }: FaceProps) {
  return (
    <Touchable label={`${title}’s profile`} onPress={onPress} style={styles.peer}>
      <StoryAvatar
        name={peer.name}
        size={FACE}
        avatarKind={peer.avatar_kind}
        avatarRef={peer.avatar_ref}
        ring={peer.ring}
        hasStory={story !== undefined}
        seen={story === 'seen'}
      />
      {peer.online && <OnlineDot size={14} edge={ground} style={styles.online} />}
    </Touchable>
  );
}

const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };
const SIDE = 12;
const ABOVE = 10;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: FACE + 2 * ABOVE,
    paddingHorizontal: SIDE,
    paddingVertical: ABOVE,
  },
  face: { width: FACE, height: FACE },
  // Centred on its place in the row, as wide as a story ring makes it.
  peer: {
    position: 'absolute',
    left: SIDE - 6,
    top: 0,
    bottom: 0,
    width: FACE + 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  online: { right: 5, top: '50%', marginTop: FACE / 2 - 13 },
  texts: { flex: 1, minWidth: 0, gap: 3 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  title: { flexShrink: 1, fontSize: 15.5, fontWeight: '600' },
  titleNew: { fontWeight: '800' },
  line: { flexDirection: 'row' },
  preview: { flexShrink: 1, fontSize: 13.5 },
  news: { fontWeight: '700' },
  age: { flexShrink: 0, fontSize: 13.5 },
  badge: {
    minWidth: 22,
    height: 22,
    borderRadius: 11,
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: { color: '#fff', fontSize: 12, fontWeight: '800' },
});
