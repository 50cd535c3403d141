import { useCallback, useEffect, useMemo, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { BackButton } from '#/components/page/BackButton';
import { coverScrimOpacity, coverTransform, useSlideDepth } from '#/components/page/depth';
import { useCoveredWithin } from '#/components/page/openPages';
import { outOfReach } from '#/components/page/outOfReach';
import { SearchField } from '#/components/page/SearchField';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useBack } from '#/lib/backLayers';
import type { DmChat } from '#/contract/chat';
import { TAB_H } from '#/lib/brand';
import type { Convo } from '#/lib/chat/convo';
import { chatList } from '#/lib/chat/list/chatList';
import { useChatList } from '#/lib/chat/list/useChatList';
import { onOpenGroup, type OpenGroupRequest } from '#/lib/chat/openGroup';
import type { Person } from '#/lib/person';
import type { SavedAccount, Session } from '#/sessionStore';
import { GroupChatModal, type GroupChatProps } from '../groups/GroupChatModal';
import { GroupCreateModal } from '../groups/GroupCreateModal';
import { NotesStrip } from '../notes/NotesStrip';
import { AccountSwitcher } from './AccountSwitcher';
import { isGroup, type Chat } from './chatRows';
import { ChatsView, type ListTab } from './ChatsView';
import { readGroupPins } from './groupPins';
import { SearchResults } from './SearchResults';
import { useDrawnAhead } from './useDrawnAhead';
import { useLists } from './useLists';
import { useSearch } from './useSearch';

interface Props {
  open: boolean;
  /** Something lies over the page: it stops reloading itself. */
  paused: boolean;
  token: string;
  session: Session;
  accounts: SavedAccount[];
  refreshKey: number;
  /** Each change shows the chats instead of the requests. */
  switchToChatsKey: number;
  onClose: () => void;
  onOpenThread: (convo: Convo) => void;
  onGroupCall: GroupChatProps['onGroupCall'];
  onOpenUser: (person: Person) => void;
  onSwitchAccount: (account: SavedAccount) => void;
  onAddAccount: () => void;
}

/** All chats of the account. Leaves the tab bar free, and stays as it was while it is closed. */
export function MessagesScreen(props: Props) {
  const { open, paused, token, session, refreshKey, onClose, onOpenThread, onOpenUser } = props;
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const covered = useSlideDepth(open, false);
  const page = useOwnFocus(open);
  const beneath = useCoveredWithin();
  const drawn = useDrawnAhead(open);
  const [tab, setTab] = useTab(props.switchToChatsKey);
  const search = useSearch(token, open);
  const [openGroup, setOpenGroup] = useState<OpenGroupRequest | null>(null);
  const [creating, setCreating] = useState(false);
  const [switching, setSwitching] = useState(false);
  useLists(token, { open, paused: paused || openGroup !== null, refreshKey });

  useEffect(() => void readGroupPins(), []);
  useEffect(
    () =>
      onOpenGroup((asked) => {
        setCreating(false);
        setOpenGroup((now) => (now?.group_id === asked.group_id ? now : asked));
      }),
    [],
  );
  useBack(open && search.active, search.clear);

  const openChat = useCallback(
    (chat: Chat) => {
      if (!isGroup(chat)) onOpenThread(convoOf(chat));
      else setOpenGroup({ group_id: chat.group_id, name: chat.name, avatar_ref: chat.avatar_ref });
    },
    [onOpenThread],
  );

  const notes = useMemo(
    () => <Notes token={token} session={session} onOpenThread={onOpenThread} />,
    [token, session, onOpenThread],
  );

  if (!drawn && !openGroup) return null;
  return (
    <>
      <Animated.View
        ref={page}
        tabIndex={-1}
        {...outOfReach(!open || beneath)}
        style={[
          styles.page,
          { bottom: TAB_H + bottom, backgroundColor: theme.bg },
          open ? { transform: coverTransform(covered) } : styles.away,
        ]}
      >
        <View style={[styles.header, { paddingTop: top + 8 }]}>
          <BackButton onPress={search.active ? search.clear : onClose} />
          <View role="heading" aria-label="Messages" style={styles.heading}>
            <Touchable
              label={`Switch account, ${session.user.username || 'Messages'}`}
              onPress={() => setSwitching(true)}
              style={styles.account}
            >
              <Text numberOfLines={1} style={[styles.title, { color: theme.text }]}>
                {session.user.username || 'Messages'}
              </Text>
              <Icon name="chevron-down" size={16} color={theme.text} strokeWidth={2.2} />
            </Touchable>
          </View>
          <IconButton icon="users" label="New group" onPress={() => setCreating(true)} />
        </View>
        <SearchField
          value={search.query}
          placeholder="Search"
          onChange={search.type}
          onClear={search.clear}
          style={styles.search}
        />
        {search.results ? (
          <SearchResults
            people={search.results}
            onPick={(person) => {
              search.clear();
              onOpenUser(person);
            }}
          />
        ) : (
          drawn && (
            <ChatsView
              token={token}
              open={open}
              tab={tab}
              onTab={setTab}
              top={notes}
              onOpen={openChat}
              onFace={onOpenUser}
            />
          )
        )}
        <Animated.View
          style={[StyleSheet.absoluteFill, styles.scrim, { opacity: coverScrimOpacity(covered) }]}
        />
      </Animated.View>
      <GroupCreateModal
        open={creating}
        onClose={() => setCreating(false)}
        token={token}
        session={session}
        onCreated={(group_id) => {
          setCreating(false);
          setOpenGroup({ group_id, name: '', avatar_ref: null });
          void chatList(token).load();
        }}
      />
      <GroupChatModal
        group={openGroup}
        covered={!open || paused}
        token={token}
        session={session}
        // By the time the server confirms that the user has left a group, another one may be open.
        onClose={() => setOpenGroup((now) => (now?.group_id === openGroup?.group_id ? null : now))}
        onGroupCall={props.onGroupCall}
        onOpenUser={onOpenUser}
      />
      <AccountSwitcher
        open={switching}
        onClose={() => setSwitching(false)}
        accounts={props.accounts}
        current={session}
        onSwitch={props.onSwitchAccount}
        onAdd={props.onAddAccount}
      />
    </>
  );
}

/** Draws with the people and notes alone, not with the chats. */
function Notes({ token, session, onOpenThread }: Pick<Props, 'token' | 'session' | 'onOpenThread'>) {
  const presence = useChatList(token, ({ friends }) => friends);
  const isReady = useChatList(token, ({ friendsReady }) => friendsReady);
  const notes = useChatList(token, (lists) => lists.notes);
  return (
    <NotesStrip
      token={token}
      session={session}
      presence={presence}
      isReady={isReady}
      notes={notes}
      openThreadWith={(_, convo, user) => {
        const { chats, requests } = chatList(token).get();
        const known = [...chats, ...requests].find((chat) => chat.user.user_id === user.user_id);
        // The chat's page finds a missing thread id by itself.
        onOpenThread(convo ?? (known ? convoOf(known) : { thread_id: null, user }));
      }}
      loadLists={() => chatList(token).load(true)}
    />
  );
}

/** The chosen tab. Accepting a request leads to the chats, where the new one is. */
function useTab(switchToChatsKey: number) {
  const [tab, setTab] = useState<ListTab>('chats');
  const [shownKey, setShownKey] = useState(switchToChatsKey);
  if (switchToChatsKey !== shownKey) {
    setShownKey(switchToChatsKey);
    if (switchToChatsKey) setTab('chats');
  }
  return [tab, setTab] as const;
}

const convoOf = ({ thread_id, user, block }: DmChat): Convo => ({ thread_id, user, block });

const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  away: { opacity: 0, transform: [{ translateX: 460 }], pointerEvents: 'none' },
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8, paddingBottom: 4 },
  heading: { flex: 1, minWidth: 0 },
  account: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 5,
    maxWidth: '100%',
    height: 44,
  },
  title: { flexShrink: 1, fontSize: 19, fontWeight: '800' },
  search: { marginHorizontal: 12, marginBottom: 8 },
  scrim: { backgroundColor: '#000000', pointerEvents: 'none' },
});
