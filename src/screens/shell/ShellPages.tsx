import { useEffect, useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import { useEver } from '#/components/useEver';
import type { StoryItem } from '#/contract/stories';
import { TAB_H } from '#/lib/brand';
import { LEVELS } from '#/lib/levels';
import { memo } from '#/lib/memo';
import { useProfileShell } from '#/lib/profileShell';
import { keepLateTaps } from '#/lib/secondTap';
import { useStore, type Readable } from '#/lib/store';
import { wasPressed } from '#/lib/touchAnchor';
import { wasGoingBack } from '#/platform/backStack';
import type { SavedAccount } from '#/sessionStore';
import { CallScreen } from '../calls/CallScreen';
import { GroupCallScreen } from '../calls/GroupCallScreen';
import { ThreadScreen } from '../dm/ThreadScreen';
import { MessagesScreen } from '../messages/MessagesScreen';
import { NewVisualPostScreen } from '../moments/NewVisualPostScreen';
import { NotificationsScreen } from '../profiles/NotificationsScreen';
import { ProfileShell } from '../profiles/ProfileShell';
import { UserProfileScreen } from '../profiles/UserProfileScreen';
import { AddToHighlightSheet } from '../stories/AddToHighlightSheet';
import { CreateSheet } from '../stories/CreateSheet';
import { StoryCreator } from '../stories/StoryCreator';
import { StoryViewer } from '../stories/StoryViewer';
import { NewPostScreen } from '../voice/composer/NewPostScreen';
import type { PageProps } from './actions';
import { PageFrame } from './PageFrame';

// Each page picks its part of the state: what concerns another page, a count or an upload doesn't draw it again.

export const NotificationsPage = memo(function NotificationsPage({ session, core, act }: PageProps) {
  const open = useStore(core.state, ({ nav }) => nav === 'notifications');
  const launch = useStore(core.state, (at) => at.launch);
  const unread = useStore(core.counts, ({ notifCount }) => (open ? notifCount : 0));
  return (
    <PageFrame open={open} level={LEVELS.page} onClose={act.closeNav}>
      <NotificationsScreen
        open={open}
        token={session.token}
        me={session.user.username}
        launch={launch}
        unread={unread}
        onClose={act.closeNav}
        onRead={act.notificationsRead}
        onOpenUser={act.openUser}
        onOpenOther={act.routeNotification}
      />
    </PageFrame>
  );
});

type MessagesProps = PageProps & { accounts: SavedAccount[] };

export const MessagesPage = memo(function MessagesPage({ session, accounts, core, act }: MessagesProps) {
  const open = useStore(core.state, ({ nav }) => nav === 'messages');
  const underPage = useStore(core.state, ({ convo, profileUser, storyViewer }) =>
    Boolean(convo || profileUser || storyViewer),
  );
  const inCall = useStore(core.calls, ({ directCall, groupCall }) => Boolean(directCall || groupCall));
  const refreshKey = useStore(core.refresh, (keys) => keys.messagesRefreshKey);
  const switchToChatsKey = useStore(core.refresh, (keys) => keys.switchToChatsKey);
  const { bottom } = useSafeAreaInsets();
  return (
    <PageFrame open={open} level={LEVELS.page} onClose={act.closeNav} bottom={TAB_H + bottom}>
      <MessagesScreen
        open={open}
        paused={underPage || inCall}
        token={session.token}
        session={session}
        accounts={accounts}
        refreshKey={refreshKey}
        switchToChatsKey={switchToChatsKey}
        onClose={act.closeNav}
        onOpenThread={act.openThread}
        onGroupCall={act.startGroupCall}
        onOpenUser={act.openUser}
        onSwitchAccount={act.switchAccount}
        onAddAccount={act.addAccount}
      />
    </PageFrame>
  );
});

export const ProfilePage = memo(function ProfilePage({ session, core, act }: PageProps) {
  const person = useStore(core.state, ({ profileUser }) => profileUser);
  return (
    <PageFrame open={person !== null} shows={person} level={LEVELS.profile} onClose={act.closeUser}>
      <UserProfileScreen
        person={person}
        token={session.token}
        me={session.user}
        onClose={act.closeUser}
        onMessage={act.messageFromProfile}
        onOpenProfile={act.openUser}
        onOpenStory={act.openStoryGroup}
        onProfileChanged={act.profileChanged}
      />
    </PageFrame>
  );
});

export const ProfilePlaceholder = memo(function ProfilePlaceholder({ act }: Pick<PageProps, 'act'>) {
  const open = useProfileShell() !== null;
  return (
    <PageFrame open={open} level={LEVELS.profileShell} onClose={act.closeUser}>
      <ProfileShell onBack={act.closeUser} />
    </PageFrame>
  );
});

export const ChatPage = memo(function ChatPage({ session, core, act }: PageProps) {
  const convo = useStore(core.state, (at) => at.convo);
  const overProfile = useStore(core.state, (at) => at.chatOverProfile);
  const refreshKey = useStore(core.refresh, (keys) => keys.threadRefreshKey);
  const underPage = useStore(core.state, ({ profileUser, storyViewer }) =>
    Boolean(storyViewer || (profileUser && !overProfile)),
  );
  const inCall = useStore(core.calls, ({ directCall, groupCall }) => Boolean(directCall || groupCall));
  return (
    <PageFrame
      open={convo !== null}
      shows={convo?.user.user_id}
      level={overProfile ? LEVELS.chatOverProfile : LEVELS.chat}
      onClose={act.closeThread}
    >
      <ThreadScreen
        convo={convo}
        token={session.token}
        meUsername={session.user.username}
        covered={underPage || inCall}
        refreshKey={refreshKey}
        onClose={act.closeThread}
        onStartCall={act.startCall}
        onOpenProfile={act.openUser}
        onRead={act.threadRead}
        onRequestResolved={act.requestResolved}
      />
    </PageFrame>
  );
});

export const VoiceComposer = memo(function VoiceComposer({ session, core, act }: PageProps) {
  const open = useStore(core.state, ({ createFlow }) => createFlow === 'newpost');
  const underPage = useStore(core.state, ({ nav, convo, profileUser }) =>
    Boolean(nav || convo || profileUser),
  );
  const inCall = useStore(
    core.calls,
    ({ directCall, groupCall }) => directCall?.phase === 'connected' || groupCall?.phase === 'active',
  );
  return (
    <PageFrame open={open} level={LEVELS.composer} onClose={act.closeCreateFlow}>
      <NewPostScreen
        open={open}
        token={session.token}
        covered={inCall || underPage}
        onClose={act.closeCreateFlow}
        onPosted={act.voicePosted}
      />
    </PageFrame>
  );
});

export const MomentComposer = memo(function MomentComposer({ session, core, act }: PageProps) {
  const open = useStore(core.state, ({ createFlow }) => createFlow === 'newvisual');
  return (
    <PageFrame open={open} level={LEVELS.composer} onClose={act.closeCreateFlow}>
      <NewVisualPostScreen
        open={open}
        token={session.token}
        onClose={act.closeCreateFlow}
        onPosted={act.momentPosted}
      />
    </PageFrame>
  );
});

export const StoryComposer = memo(function StoryComposer({ session, core, act }: PageProps) {
  const open = useStore(core.state, ({ createFlow }) => createFlow === 'story');
  const shareCard = useStore(core.state, (at) => at.shareCard);
  const overPages = useStore(core.state, (at) => at.shareOverPages);
  const [wasOpen, setWasOpen] = useState(open);
  if (open && !wasOpen) setWasOpen(true);
  return (
    <>
      <PageFrame
        open={open}
        level={overPages ? LEVELS.sharedStory : LEVELS.composer}
        onClose={act.closeCreateFlow}
      >
        <StoryCreator
          key={shareCard?.post_id ?? 'plain'}
          open={open}
          shareCard={shareCard}
          token={session.token}
          onClose={act.closeCreateFlow}
          onPostingStart={act.storyPostingStarted}
        />
      </PageFrame>
      {/* The creator goes at once: the second of two taps on "Your story" would change the tab. */}
      {wasOpen && !open && <DoubleTapShield />}
    </>
  );
});

export const CreateMenu = memo(function CreateMenu({ core, act }: PageProps) {
  const open = useStore(core.state, ({ createFlow }) => createFlow === 'create');
  return <CreateSheet open={open} onClose={act.closeCreateFlow} onPick={act.pickCreateFlow} />;
});

export const GroupCallPage = memo(function GroupCallPage({ session, core, act }: PageProps) {
  const call = useStore(core.calls, ({ groupCall }) => groupCall);
  return (
    <PageFrame open={call !== null} shows={call?.group_id} level={LEVELS.call} onClose={act.endGroupCall}>
      <GroupCallScreen
        call={call}
        token={session.token}
        me={session.user}
        onEnd={act.endGroupCall}
        onAccept={act.joinGroupCall}
      />
    </PageFrame>
  );
});

export const CallPage = memo(function CallPage({ session, core, act }: PageProps) {
  const call = useStore(core.calls, ({ directCall }) => directCall);
  return (
    <PageFrame open={call !== null} shows={call?.room} level={LEVELS.call} onClose={act.hangUpCall}>
      <CallScreen
        call={call}
        token={session.token}
        userId={session.user.user_id}
        onHangup={act.hangUpCall}
        onAccept={act.acceptCall}
        onCallLog={act.writeCallLog}
      />
    </PageFrame>
  );
});

/** Often both hang up at once: the second press would record or send something in the chat beneath. */
export const AfterCall = memo(function AfterCall({ core }: PageProps) {
  const calls = useStore(core.calls, ({ directCall, groupCall }) => Boolean(directCall || groupCall));
  const changedAt = useChangedAt(core.calls);
  return useEver(calls) && !calls && <Uncovered changedAt={changedAt} />;
});

/** A late "Like" on the last story would send what stands half-written in the chat beneath. */
export const AfterStories = memo(function AfterStories({ core }: PageProps) {
  const open = useStore(core.state, ({ storyViewer }) => storyViewer !== null);
  const changedAt = useChangedAt(core.state);
  return useEver(open) && !open && <Uncovered changedAt={changedAt} />;
});

/** What lay over the page has gone. Whoever has closed it knows what they press next. */
function Uncovered({ changedAt }: { changedAt: RefObject<number> }) {
  useLayoutEffect(() => {
    const closedAt = changedAt.current;
    if (!wasGoingBack(closedAt) && !wasPressed(closedAt)) keepLateTaps();
  }, [changedAt]);
  return null;
}

/** The moment of the store's last change. A busy phone may draw it much later. */
function useChangedAt(store: Readable<unknown>): RefObject<number> {
  const changedAt = useRef(0);
  useEffect(() => store.subscribe(() => void (changedAt.current = Date.now())), [store]);
  return changedAt;
}

/** The same list at each drawing: another one begins the stories again. */
const NO_STORIES: StoryItem[] = [];

export const StoriesPage = memo(function StoriesPage({ session, core, act }: PageProps) {
  const shown = useStore(core.state, ({ storyViewer }) => storyViewer);
  return (
    <PageFrame open={shown !== null} shows={shown} level={LEVELS.storyViewer} onClose={act.storyViewerClosed}>
      <StoryViewer
        open={shown !== null}
        items={shown?.items ?? NO_STORIES}
        author={shown?.author ?? null}
        mine={shown?.mine ?? false}
        originRect={shown?.rect ?? null}
        token={session.token}
        me={session.user.username}
        onClose={act.storyViewerClosed}
        onAddToHighlight={act.addToHighlight}
        onDeleted={act.storyDeleted}
        onChanged={act.storyChanged}
        onOpenUser={act.openUserFromStory}
      />
    </PageFrame>
  );
});

export const HighlightSheet = memo(function HighlightSheet({ session, core, act }: PageProps) {
  const story = useStore(core.state, ({ highlightStory }) => highlightStory);
  return (
    <PageFrame open={story !== null} level={LEVELS.storyViewer} onClose={act.closeHighlightSheet}>
      <AddToHighlightSheet
        open={story !== null}
        token={session.token}
        storyId={story?.id ?? null}
        onClose={act.closeHighlightSheet}
        onDone={act.highlighted}
      />
    </PageFrame>
  );
});
