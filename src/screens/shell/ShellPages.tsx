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
import type { ShellProps } from './actions';
import { EB } from './EB';

/** The pages over the tabs that are there from the start. */
export function PagePanels({ session, accounts, state, act }: ShellProps & { accounts: SavedAccount[] }) {
  const { token, user } = session;
  return (
    <>
      <NotificationsScreen
        open={state.nav === 'notifications'}
        token={token}
        me={user.username}
        launch={state.launch}
        onClose={act.closeNav}
        onRead={act.notificationsRead}
        onOpenUser={act.openUser}
        onOpenOther={act.routeNotification}
      />
      <EB resetKey={state.nav === 'messages'} onRecover={act.closeNav}>
        <MessagesScreen
          open={state.nav === 'messages'}
          paused={state.convo !== null}
          token={token}
          session={session}
          accounts={accounts}
          refreshKey={state.messagesRefreshKey}
          switchToChatsKey={state.switchToChatsKey}
          onClose={act.closeNav}
          onOpenThread={act.openThread}
          onGroupCall={act.startGroupCall}
          onOpenUser={act.openUser}
          onSwitchAccount={act.switchAccount}
          onAddAccount={act.addAccount}
        />
      </EB>
    </>
  );
}

export function PeopleOverlays({ session, state, act }: ShellProps) {
  const { token, user } = session;
  return (
    <>
      <ProfileShell onBack={act.closeUser} />
      <EB resetKey={state.profileUser} onRecover={act.closeUser}>
        <UserProfileScreen
          username={state.profileUser}
          token={token}
          me={user}
          onClose={act.closeUser}
          onMessage={act.messageFromProfile}
          onOpenProfile={act.openUser}
          onOpenStory={act.openStoryGroup}
          onProfileChanged={act.profileChanged}
        />
      </EB>
      <EB resetKey={state.convo?.user.username} onRecover={act.closeThread}>
        <ThreadScreen
          convo={state.convo}
          token={token}
          meUsername={user.username}
          refreshKey={state.threadRefreshKey}
          onClose={act.closeThread}
          onStartCall={act.startCall}
          onOpenProfile={act.openUser}
          onRead={act.threadRead}
          onRequestResolved={act.requestResolved}
        />
      </EB>
    </>
  );
}

export function CreateFlows({ session: { token }, state, act }: ShellProps) {
  const { createFlow, shareCard, nav, convo, profileUser, directCall, groupCall } = state;
  const inCall = directCall?.phase === 'connected' || groupCall?.phase === 'active';
  return (
    <>
      <CreateSheet open={createFlow === 'create'} onClose={act.closeCreateFlow} onPick={act.pickCreateFlow} />
      <NewPostScreen
        open={createFlow === 'newpost'}
        token={token}
        covered={inCall || Boolean(nav || convo || profileUser)}
        onClose={act.closeCreateFlow}
        onPosted={act.voicePosted}
      />
      <NewVisualPostScreen
        open={createFlow === 'newvisual'}
        token={token}
        onClose={act.closeCreateFlow}
        onPosted={act.momentPosted}
      />
      <StoryCreator
        key={shareCard?.post_id ?? 'plain'}
        open={createFlow === 'story'}
        shareCard={shareCard}
        token={token}
        onClose={act.closeStoryCreator}
        onPostingStart={act.storyPostingStarted}
        onUploadProgress={act.storyUploadProgressed}
        onPosted={act.storyPosted}
      />
    </>
  );
}

export function Calls({ session: { token, user }, state, act }: ShellProps) {
  return (
    <>
      <GroupCallScreen
        call={state.groupCall}
        token={token}
        me={user}
        onEnd={act.endGroupCall}
        onAccept={act.joinGroupCall}
      />
      <CallScreen
        call={state.directCall}
        token={token}
        userId={user.user_id}
        onHangup={act.hangUpCall}
        onAccept={act.acceptCall}
        onCallLog={act.writeCallLog}
      />
    </>
  );
}

export function StoryOverlays({ session: { token, user }, state, act }: ShellProps) {
  const { storyViewer, highlightStory } = state;
  return (
    <>
      <StoryViewer
        open={storyViewer !== null}
        items={storyViewer?.items ?? []}
        author={storyViewer?.author ?? null}
        mine={storyViewer?.mine ?? false}
        originRect={storyViewer?.rect ?? null}
        token={token}
        me={user.username}
        onClose={act.storyViewerClosed}
        onAddToHighlight={act.addToHighlight}
        onDeleted={act.storyDeleted}
        onChanged={act.storyChanged}
        onOpenUser={act.openUserFromStory}
      />
      <AddToHighlightSheet
        open={highlightStory !== null}
        token={token}
        storyId={highlightStory?.id ?? null}
        onClose={act.closeHighlightSheet}
        onDone={act.highlighted}
      />
    </>
  );
}
