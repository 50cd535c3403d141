import { useCallback, useMemo, useState, type ReactElement } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { PullRope } from '#/components/feed/PullRope';
import { GlassSegment } from '#/components/glass/GlassSegment';
import { Icon } from '#/components/icons/Icon';
import { useFadeIn } from '#/components/motion/useFadeIn';
import { Empty } from '#/components/page/Empty';
import { useStoryRingStatus } from '#/components/person/useStoryRingStatus';
import { useTheme } from '#/components/theme';
import type { DmChat } from '#/contract/chat';
import { chatList } from '#/lib/chat/list/chatList';
import { useChatList } from '#/lib/chat/list/useChatList';
import type { Person } from '#/lib/person';
import { useStore } from '#/lib/store';
import { ChatMenu } from './ChatMenu';
import { ChatRow } from './ChatRow';
import { chatLines, isGroup, lineOf, newsIn, type Chat, type ChatLine } from './chatRows';
import { groupPins } from './groupPins';

export type ListTab = 'chats' | 'requests';

interface Props {
  token: string;
  /** While it is closed only the rows are drawn that it opens with. */
  open: boolean;
  tab: ListTab;
  onTab: (tab: ListTab) => void;
  /** Scrolls with the list, above the tabs. */
  top: ReactElement;
  onOpen: (chat: Chat) => void;
  onFace: (person: Person) => void;
}

/** Rows that fill the tallest phone: they are there with the first frame. */
const FIRST_ROWS = 12;
const OPEN_SCREENS = 7;

/** Chats and groups in one list, and beside it the people who ask to write. */
export function ChatsView({ token, open, tab, onTab, top, onOpen, onFace }: Props) {
  const { card } = useTheme();
  const chats = useChatList(token, (lists) => lists.chats);
  const groups = useChatList(token, (lists) => lists.groups);
  const requests = useChatList(token, (lists) => lists.requests);
  const ready = useChatList(token, (lists) => lists.ready);
  const pins = useStore(groupPins);
  const lines = useMemo(
    () => (tab === 'chats' ? chatLines(chats, groups, pins) : requests.map((chat) => lineOf(chat))),
    [tab, chats, groups, requests, pins],
  );
  const stories = useStories(token, tab === 'chats' ? chats : requests);
  const [menu, setMenu] = useState<ChatLine | null>(null);
  const openMenu = useCallback((chat: Chat, pinned: boolean) => setMenu(lineOf(chat, pinned)), []);

  const opacity = useFadeIn(tab);
  const end = lines.length - 1;
  const renderItem = useCallback(
    ({ item: { chat, pinned }, index }: { item: ChatLine; index: number }) => {
      const story = isGroup(chat) ? undefined : stories.get(chat.user.user_id);
      return (
        <Animated.View
          style={[
            styles.card,
            { backgroundColor: card, opacity },
            index === 0 && styles.first,
            index === end && styles.last,
          ]}
        >
          <ChatRow
            token={token}
            chat={chat}
            pinned={pinned}
            story={story?.has_story ? (story.seen ? 'seen' : 'new') : undefined}
            onOpen={onOpen}
            onFace={onFace}
            onMenu={tab === 'chats' ? openMenu : undefined}
          />
        </Animated.View>
      );
    },
    [token, stories, end, card, opacity, tab, onOpen, onFace, openMenu],
  );
  const waiting = (rows: readonly Chat[]) => rows.filter((row) => newsIn(row) > 0).length;
  return (
    <>
      <PullRope
        data={lines}
        keyExtractor={keyOf}
        renderItem={renderItem}
        onRefresh={() => chatList(token).load(true)}
        initialNumToRender={FIRST_ROWS}
        windowSize={open ? OPEN_SCREENS : 1}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          <>
            {top}
            <GlassSegment
              items={[
                ['chats', 'Chats', waiting(chats) + waiting(groups)],
                ['requests', 'Requests', waiting(requests)],
              ]}
              value={tab}
              onChange={onTab}
              style={styles.tabs}
            />
          </>
        }
        ListEmptyComponent={
          <Animated.View style={{ opacity }}>
            {ready ? <Nobody tab={tab} /> : <Empty loading />}
          </Animated.View>
        }
      />
      <ChatMenu line={menu} token={token} onClose={() => setMenu(null)} />
    </>
  );
}

const keyOf = ({ key }: ChatLine) => key;

/** The story rings are asked for again when there are other people, not when they change places. */
function useStories(token: string, chats: readonly DmChat[]) {
  const people = useMemo(() => chats.map(({ user }) => user.user_id).sort(), [chats]);
  return useStoryRingStatus(token, people);
}

const NOBODY = {
  chats: { icon: 'comment', title: 'No chats yet', hint: 'Search someone above to start one.' },
  requests: {
    icon: 'mail',
    title: 'No message requests',
    hint: "When someone you don't follow messages you, it shows up here.",
  },
} as const;

function Nobody({ tab }: { tab: ListTab }) {
  const theme = useTheme();
  const { icon, title, hint } = NOBODY[tab];
  return (
    <View style={styles.nobody}>
      <View style={[styles.ring, { borderColor: theme.text }]}>
        <Icon name={icon} size={30} color={theme.text} strokeWidth={1.6} />
      </View>
      <Text style={[styles.title, { color: theme.text }]}>{title}</Text>
      <Text style={[styles.hint, { color: theme.text2 }]}>{hint}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { paddingBottom: 24 },
  tabs: { marginBottom: 14 },
  // The rows lie in one rounded card.
  card: { marginHorizontal: 12, overflow: 'hidden' },
  first: { borderTopLeftRadius: 20, borderTopRightRadius: 20 },
  last: { borderBottomLeftRadius: 20, borderBottomRightRadius: 20 },
  nobody: { alignItems: 'center', gap: 8, paddingTop: 44, paddingHorizontal: 40 },
  ring: {
    width: 72,
    height: 72,
    borderRadius: 36,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 6,
  },
  title: { fontSize: 17, fontWeight: '700', textAlign: 'center' },
  hint: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
