import type { SessionUser } from '#/contract/auth';
import type { StoryItem } from '#/contract/stories';
import type { VoicePostRecord } from '#/contract/voice';
import type { CalledGroup, CallLog } from '#/lib/calls/call';
import type { Convo } from '#/lib/chat/convo';
import { setMyFace } from '#/lib/myFace';
import { leadElsewhere } from '#/lib/overlayCount';
import type { Person } from '#/lib/person';
import type { Tab } from '#/lib/shellSlots';
import type { StoryOpenRequest } from '#/lib/stories/openRequest';
import type { SavedAccount, Session } from '#/sessionStore';
import { refreshAccount } from './account';
import { notificationsRead } from './badges';
import * as calls from './calls';
import { bump, change, changeUser, type ShellCore } from './core';
import * as create from './create';
import * as navigate from './navigate';
import { routeNotification } from './notificationRouter';
import * as people from './people';
import * as stories from './stories';
import type { SettingsPage } from './types';

export type ShellActions = ReturnType<typeof createActions>;

/** What each page of the shell is drawn from; of the core's stores it picks what it shows. */
export interface PageProps {
  session: Session;
  core: ShellCore;
  act: ShellActions;
}

/** What screens may ask of the shell. Made once for each shell, so that kept screens need not draw again. */
export function createActions(core: ShellCore) {
  return {
    changeTab: (tab: Tab) => navigate.changeTab(core, tab),
    showReel: () => change(core, { tab: 'feed' }),
    openMessages: () => navigate.openMessages(core),
    openNotifications: () => navigate.openNotifications(core),
    openSettings: () => navigate.openSettings(core),
    closeNav: () => navigate.closeNav(core),
    notificationsRead: () => notificationsRead(core),
    routeNotification: (input: Parameters<typeof routeNotification>[1]) => routeNotification(core, input),

    openSettingsPage: (page: SettingsPage) => navigate.openSettingsPage(core, page),
    closeSettingsPage: () => navigate.closeSettingsPage(core),
    closeRings: () => navigate.closeRings(core),
    editProfileFromProfile: () => navigate.editProfileFromProfile(core),
    avatarChanged: () => bump(core, 'profileRefreshKey'),
    profileSaved({ name, username }: { name: string; username?: string }) {
      bump(core, 'profileRefreshKey');
      changeUser(core, username ? { name, username } : { name });
      // Another phone may have changed it while this answer was on its way.
      void refreshAccount(core);
    },
    userChanged: (changes: Partial<SessionUser>) => changeUser(core, changes),
    /** The page hands back a copy of the session that it was given; the rest of it may be old by now. */
    securityChanged({ user }: Session) {
      const { sms_2fa_enabled, email_2fa_enabled, totp_enabled } = user;
      changeUser(core, { sms_2fa_enabled, email_2fa_enabled, totp_enabled });
    },
    ringChanged(ring: string | null) {
      change(core, { ringOverride: ring });
      // A late answer must not dress the account that was switched to.
      if (core.alive) setMyFace({ ring });
      bump(core, 'profileRefreshKey');
    },
    openFromAdmin(person: Person) {
      navigate.closeNav(core);
      people.openUser(core, person);
    },

    openThread: (convo: Convo) => people.openThread(core, convo),
    closeThread: () => people.closeThread(core),
    messageFromProfile: (person: Person) => people.messageFromProfile(core, person),
    threadRead: () => people.threadRead(core),
    requestResolved: (accepted: boolean) => people.requestResolved(core, accepted),
    /** Takes the person alone: some screens hand further arguments along. */
    openUser: (person: Person) => people.openUser(core, person),
    closeUser: () => people.closeUser(core),
    profileChanged: () => people.profileChanged(core),

    openStoryGroup: (group: Omit<StoryOpenRequest, 'mine'>) => stories.openStoryGroup(core, group),
    openStoryViewer: (request: StoryOpenRequest) => change(core, { storyViewer: request }),
    storyViewerClosed: () => void stories.storyViewerClosedByUser(core),
    storyDeleted: (id: string) => stories.storyDeleted(core, id),
    storyChanged: () => bump(core, 'storyRefreshKey'),
    openUserFromStory(person: Person) {
      void stories.storyViewerClosed(core);
      // The sheet or post whose face opened the story would cover the profile.
      leadElsewhere(() => true);
      people.openUser(core, person);
    },
    addToHighlight: (story: StoryItem) => stories.addToHighlight(core, story),
    closeHighlightSheet: () => change(core, { highlightStory: null }),
    highlighted: () => bump(core, 'profileRefreshKey'),

    openCreateSheet: () => change(core, { createFlow: 'create' }),
    closeCreateFlow: () => create.closeCreateFlow(core),
    pickCreateFlow: (kind: string) => create.pickCreateFlow(core, kind),
    createStory: () => create.createStory(core),
    createMoment: () => change(core, { createFlow: 'newvisual' }),
    momentPosted: () => change(core, { tab: 'feeds' }),
    voicePosted: (post: VoicePostRecord) => create.voicePosted(core, post),
    voiceProcessingDone: () => create.voiceProcessingDone(core),
    storyPostingStarted: () => change(core, { tab: 'home' }),

    startCall: (convo: Convo, video: boolean, isStillHere: () => boolean) =>
      void calls.startCall(core, convo, video, isStillHere),
    acceptCall: () => void calls.acceptCall(core),
    hangUpCall: () => calls.hangUpCall(core),
    writeCallLog: (log: CallLog) => void calls.writeCallLog(core, log),
    startGroupCall: (group: CalledGroup, video: boolean, isStillHere: () => boolean) =>
      void calls.startGroupCall(core, group, video, isStillHere),
    joinGroupCall: () => void calls.joinGroupCall(core),
    endGroupCall: () => calls.endGroupCall(core),

    switchAccount: (account: SavedAccount) => core.host.onSwitchAccount(account),
    addAccount: () => core.host.onAddAccount(),
    logout: () => core.host.onLogout(),
  };
}
