import type { SessionUser } from '#/contract/auth';
import type { StoryItem } from '#/contract/stories';
import type { VoicePostRecord } from '#/contract/voice';
import { setMyFace } from '#/lib/myFace';
import type { Tab } from '#/lib/shellSlots';
import type { SavedAccount, Session } from '#/sessionStore';
import * as calls from './calls';
import { bump, change, changeUser, type ShellCore, type ShellState } from './core';
import * as frame from './frame';
import { routeNotification } from './notificationRouter';
import * as overlays from './overlays';
import type { CallLog, Convo, GroupCall, Person, SettingsPage, StoryOpenRequest } from './types';

export type ShellActions = ReturnType<typeof createActions>;

/** What the parts of the shell are drawn from. */
export interface ShellProps {
  session: Session;
  state: ShellState;
  act: ShellActions;
}

/** What screens may ask of the shell. Made once for each shell, so that kept screens need not draw again. */
export function createActions(core: ShellCore) {
  const openPage = (page: SettingsPage) => () => frame.openSettingsPage(core, page);
  return {
    changeTab: (tab: Tab) => frame.changeTab(core, tab),
    showReel: () => change(core, { tab: 'feed' }),
    openMessages: () => frame.openMessages(core),
    openNotifications: () => change(core, { nav: 'notifications' }),
    openSettings: () => change(core, { nav: 'settings' }),
    closeNav: () => frame.closeNav(core),
    notificationsRead: () => change(core, { notifCount: 0 }),
    routeNotification: (input: Parameters<typeof routeNotification>[1]) => routeNotification(core, input),

    openGuidelines: openPage('guidelines'),
    openChildSafety: openPage('childsafety'),
    openAdmin: openPage('admin'),
    openSupport: openPage('support'),
    openEditProfile: openPage('editProfile'),
    openPassword: openPage('password'),
    openSessions: openPage('sessions'),
    openChangeEmail: openPage('changeEmail'),
    openTimeManagement: openPage('timeManagement'),
    closeSettingsPage: () => change(core, { settingsPage: null }),
    editProfileFromProfile: () => frame.editProfileFromProfile(core),
    closeEditProfile: () => frame.closeEditProfile(core),
    openRings: () => change(core, { ringsOpen: true }),
    closeRings: () => change(core, { ringsOpen: false }),
    openSecurity: () => change(core, { securityOpen: true }),
    closeSecurity: () => change(core, { securityOpen: false }),
    avatarChanged: () => bump(core, 'profileRefreshKey'),
    profileSaved({ name, username }: { name: string; username?: string }) {
      bump(core, 'profileRefreshKey');
      changeUser(core, username ? { name, username } : { name });
    },
    userChanged: (changes: Partial<SessionUser>) => changeUser(core, changes),
    /** The page answers with a copy of the session it was given; the rest of it may be old by now. */
    securityChanged({ user }: Session) {
      const { sms_2fa_enabled, email_2fa_enabled, totp_enabled } = user;
      changeUser(core, { sms_2fa_enabled, email_2fa_enabled, totp_enabled });
    },
    ringChanged(ring: string | null) {
      change(core, { ringOverride: ring });
      setMyFace({ ring });
      bump(core, 'profileRefreshKey');
    },
    openFromAdmin(username: string) {
      frame.closeNav(core);
      overlays.openUser(core, username);
    },

    openThread: (convo: Convo) => overlays.openThread(core, convo),
    closeThread: () => overlays.closeThread(core),
    messageFromProfile: (username: string, user?: Person) =>
      overlays.messageFromProfile(core, username, user),
    threadRead: () => overlays.threadRead(core),
    requestResolved: (accepted: boolean) => overlays.requestResolved(core, accepted),
    /** Screens hand other things along after the name. */
    openUser: (username: string) => overlays.openUser(core, username),
    closeUser: () => overlays.closeUser(core),
    profileChanged: () => overlays.profileChanged(core),

    openStoryGroup: (group: Omit<StoryOpenRequest, 'mine'>) => overlays.openStoryGroup(core, group),
    openStoryViewer: (request: StoryOpenRequest) => overlays.openStoryViewer(core, request),
    storyViewerClosed: () => overlays.storyViewerClosedByUser(core),
    storyDeleted: () => overlays.storyViewerClosed(core),
    storyChanged: () => bump(core, 'storyRefreshKey'),
    openUserFromStory(username: string) {
      overlays.storyViewerClosed(core);
      overlays.openUser(core, username);
    },
    addToHighlight: (story: StoryItem) => overlays.addToHighlight(core, story),
    closeHighlightSheet: () => change(core, { highlightStory: null }),
    highlighted() {
      change(core, { highlightStory: null });
      bump(core, 'profileRefreshKey');
    },

    openCreateSheet: () => change(core, { createFlow: 'create' }),
    closeCreateFlow: () => change(core, { createFlow: null }),
    pickCreateFlow: (kind: string) => overlays.pickCreateFlow(core, kind),
    createStory: () => overlays.createStory(core),
    closeStoryCreator: () => change(core, { createFlow: null, shareCard: null }),
    createMoment: () => change(core, { createFlow: 'newvisual' }),
    momentPosted: () => change(core, { tab: 'feeds' }),
    voicePosted: (post: VoicePostRecord) => overlays.voicePosted(core, post),
    voiceProcessingDone: () => overlays.voiceProcessingDone(core),
    storyPostingStarted: () => overlays.storyPostingStarted(core),
    storyUploadProgressed: (fraction: number) => overlays.storyUploadProgressed(core, fraction),
    storyPosted: (ok: boolean, message?: string) => overlays.storyPosted(core, ok, message),

    startCall: (convo: Convo, video: boolean) => void calls.startCall(core, convo, video),
    acceptCall: () => void calls.acceptCall(core),
    hangUpCall: () => calls.hangUpCall(core),
    writeCallLog: (log: CallLog) => void calls.writeCallLog(core, log),
    startGroupCall: (group: Pick<GroupCall, 'group_id' | 'name'>, video: boolean) =>
      void calls.startGroupCall(core, group, video),
    joinGroupCall: () => void calls.joinGroupCall(core),
    endGroupCall: () => calls.endGroupCall(core),

    switchAccount: (account: SavedAccount) => core.host.onSwitchAccount(account),
    addAccount: () => core.host.onAddAccount(),
    logout: () => core.host.onLogout(),
  };
}
