import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { sendsAway, useAim } from '#/components/aim';
import { PullRope } from '#/components/feed/PullRope';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import type { NotificationItem } from '#/contract/notifications';
import type { UserSummary } from '#/contract/user';
import type { Person } from '#/lib/person';
import { createInbox, type Inbox } from '#/lib/profiles/inbox';
import { onServerBack } from '#/lib/serverBack';
import type { NotificationLaunch } from '#/lib/shellSlots';
import { useStore } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import { CommentsScreen } from '../comments/CommentsScreen';
import { MomentPostScreen } from '../moments/MomentPostScreen';
import { VoicePostModal } from '../voice/VoicePostModal';
import { NotificationRow } from './notifications/NotificationRow';
import { RequestRow } from './notifications/RequestRow';
import { opensComments } from './notifications/rowTexts';
import { SwipeDelete } from './notifications/SwipeDelete';

const NOTHING = 'No notifications yet.\nLikes, follows and comments will show up here.';
/** They fill the tallest phone. */
const FIRST_ROWS = 14;
const MISSED = "Your notifications couldn't be loaded.\nPull down to try again.";

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  /** The reader's username. */
  me: string;
  /** How many notifications wait to be read; more of them are worth another load. */
  unread: number;
  onRead: () => void;
  onOpenUser: (person: Person) => void;
  /** Opens this item at once, at each new value. */
  launch: NotificationLaunch | null;
  /** For rows that lead to a chat or story. */
  onOpenOther: (item: NotificationItem) => void;
}

/** What lies open over the panel; kept while it closes. */
interface Opened {
  shows: boolean;
  target: 'voice' | 'moment';
  id: string;
  withComments: boolean;
}

/** What others did: requests, then what is new, then the rest. */
export function NotificationsScreen(props: Props) {
  return <Notifications key={props.token} {...props} />;
}

function Notifications({ open, onClose, token, me, unread, onRead, onOpenUser, launch, onOpenOther }: Props) {
  const [inbox] = useState(() => createInbox(token));
  const [opened, setOpened] = useState<Opened | null>(null);
  useReading(inbox, { open, unread, onRead });

  const [launched, setLaunched] = useState<NotificationLaunch | null>(null);
  if (launch !== launched) {
    setLaunched(launch);
    if (launch) setOpened(postOf(launch.n));
  }
  const openRow = useCallback(
    (item: NotificationItem) => {
      const { target, actor } = item;
      const post = postOf(item);
      if (post) setOpened(post);
      else if (!actor.username) return;
      else if (target === 'chat' || target === 'story') onOpenOther(item);
      else onOpenUser(actor);
    },
    [onOpenOther, onOpenUser],
  );

  const close = () => setOpened((held) => held && { ...held, shows: false });
  const shared = { token, me, onClose: close };
  const openPerson = (person: Person) => {
    close();
    onOpenUser(person);
  };
  const isVoice = opened?.shows && opened.target === 'voice';
  return (
    <Panel open={open} title="Notifications" onBack={onClose}>
      <List inbox={inbox} onOpen={openRow} onOpenUser={onOpenUser} />
      {isVoice && !opened.withComments && (
        <VoicePostModal {...shared} id={opened.id} onOpenUser={onOpenUser} />
      )}
      <CommentsScreen
        {...shared}
        open={Boolean(isVoice && opened.withComments)}
        post={{ id: opened?.id ?? '', handle: me, name: 'a voice' }}
        onOpenProfile={openPerson}
      />
      <MomentPostScreen
        {...shared}
        open={Boolean(opened?.shows && opened.target === 'moment')}
        postId={opened?.id}
        withComments={opened?.withComments}
        onOpenUser={onOpenUser}
      />
    </Panel>
  );
}

/** What a notification is about, when that opens over the panel. */
function postOf({ kind, target, post_id: id }: NotificationLaunch['n'] | NotificationItem): Opened | null {
  const isPost = target === 'voice' || target === 'moment';
  return isPost && id ? { shows: true, target, id, withComments: opensComments(kind) } : null;
}

/** Loads and marks as read when the panel opens, and again when more comes while it is open. */
function useReading(inbox: Inbox, { open, unread, onRead }: Pick<Props, 'open' | 'unread' | 'onRead'>) {
  const before = useRef({ open: false, unread: 0 });
  const read = useEffectEvent(() => onRead());
  useEffect(() => (open ? inbox.watch() : undefined), [inbox, open]);
  useEffect(() => {
    const last = before.current;
    before.current = { open, unread };
    if (!open || (last.open && unread <= last.unread)) return;
    if (!last.open) inbox.begin();
    void inbox.read().then((done) => done && read());
  }, [inbox, open, unread]);
  useEffect(() => {
    if (!open) return;
    return onServerBack(() => {
      if (inbox.get().items === UNREACHED) void inbox.read().then((done) => done && read());
    });
  }, [inbox, open]);
}

interface ListProps {
  inbox: Inbox;
  onOpen: (item: NotificationItem) => void;
  onOpenUser: (person: Person) => void;
}

/** The first row beneath the requests: it moves with them. */
const BELOW = { user_id: '' };

type Row = { key: string } & ({ label: string } | { request: UserSummary } | { item: NotificationItem });

function List({ inbox, onOpen, onOpenUser }: ListProps) {
  const { items, requests, fresh } = useStore(inbox);
  const rows = useMemo(() => rowsOf(items ?? [], requests ?? [], fresh), [items, requests, fresh]);
  const [answers, setAnswers] = useState(0);
  const aim = useAim(requests && [...requests, BELOW]);
  const renderItem = useCallback(
    ({ item: row }: { item: Row }) => {
      if ('label' in row) return <SectionLabel>{row.label}</SectionLabel>;
      if ('request' in row) {
        const respond = (person: UserSummary, accept: boolean) => {
          setAnswers((before) => before + 1);
          sendsAway(person);
          void inbox.respond(person, accept);
        };
        return <RequestRow user={row.request} onOpenUser={onOpenUser} onRespond={respond} />;
      }
      const { item } = row;
      return (
        <SwipeDelete onDelete={() => void inbox.remove(item.id)}>
          {(onDelete) => (
            <NotificationRow {...{ item, onOpen, onOpenUser, onDelete }} isNew={fresh.has(item.id)} />
          )}
        </SwipeDelete>
      );
    },
    [inbox, fresh, onOpen, onOpenUser],
  );
  return (
    <>
      <PullRope
        data={rows}
        keyExtractor={keyOf}
        renderItem={renderItem}
        initialNumToRender={FIRST_ROWS}
        onRefresh={inbox.load}
        contentContainerStyle={[styles.list, aim]}
        ListFooterComponent={items ? null : <Empty loading />}
        ListEmptyComponent={items && <Empty>{items === UNREACHED ? MISSED : NOTHING}</Empty>}
      />
      {/* After an answer the next request has moved up under the finger. */}
      {answers > 0 && <DoubleTapShield key={answers} />}
    </>
  );
}

const keyOf = ({ key }: Row) => key;

function rowsOf(items: NotificationItem[], requests: UserSummary[], fresh: ReadonlySet<string>): Row[] {
  const section = (label: string, rows: Row[]) => (rows.length > 0 ? [{ key: label, label }, ...rows] : []);
  const told = (isNew: boolean) =>
    items.filter(({ id }) => fresh.has(id) === isNew).map((item) => ({ key: item.id, item }));
  const newOnes = told(true);
  return [
    ...section(
      'Follow requests',
      requests.map((request) => ({ key: `request ${request.user_id}`, request })),
    ),
    ...section('New', newOnes),
    ...section(newOnes.length > 0 ? 'Earlier' : 'Recent', told(false)),
  ];
}

function SectionLabel({ children }: { children: string }) {
  const { text } = useTheme();
  return (
    <Text accessibilityRole="header" style={[styles.section, { color: text }]}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  list: { paddingBottom: 40 },
  section: { fontSize: 15.5, fontWeight: '700', paddingHorizontal: 16, paddingTop: 14, paddingBottom: 6 },
});
