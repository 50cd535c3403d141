import type { StoryShareCard } from '#/contract/overlays';
import type { StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import { shellSlots, type Nav, type Tab } from '#/lib/shellSlots';
import { createStore, type Store } from '#/lib/store';
import { saveSession, type SavedAccount, type Session } from '#/sessionStore';
import type {
  Convo,
  CreateFlow,
  DirectCall,
  GroupCall,
  NotificationLaunch,
  SettingsPage,
  StoryOpenRequest,
  StoryUpload,
  VoiceProcessing,
} from './types';

export interface ShellState {
  tab: Tab;
  nav: Nav | null;
  /** Over the settings page. */
  settingsPage: SettingsPage | null;
  editFromProfile: boolean;
  /** Over the profile editor. */
  ringsOpen: boolean;
  /** The ring put on or (null) taken off since the editor loaded. */
  ringOverride: string | null | undefined;
  myAvatar: Pick<UserSummary, 'avatar_kind' | 'avatar_ref'>;
  convo: Convo | null;
  /** Whose profile is open. */
  profileUser: string | null;
  /** The open profile has come to rest over the tabs. */
  profileSettled: boolean;
  createFlow: CreateFlow | null;
  shareCard: StoryShareCard | null;
  securityOpen: boolean;
  directCall: DirectCall | null;
  groupCall: GroupCall | null;
  posting: boolean;
  storyUpload: StoryUpload | null;
  voiceProcessing: VoiceProcessing | null;
  storyViewer: StoryOpenRequest | null;
  launch: NotificationLaunch | null;
  highlightStory: StoryItem | null;
  notifCount: number;
  msgCount: number;
  mountedTabs: ReadonlySet<Tab>;
  // Screens load again when their key changes.
  feedKey: number;
  storyRefreshKey: number;
  profileRefreshKey: number;
  threadRefreshKey: number;
  messagesRefreshKey: number;
  switchToChatsKey: number;
}

type RefreshKey =
  | 'feedKey'
  | 'storyRefreshKey'
  | 'profileRefreshKey'
  | 'threadRefreshKey'
  | 'messagesRefreshKey'
  | 'switchToChatsKey';

/** What the root hands to the shell. */
export interface ShellHost {
  session: Session;
  accounts?: SavedAccount[];
  onLogout: () => void;
  onSwitchAccount: (account: SavedAccount) => void;
  onAddAccount: () => void;
  onSessionChange: (session: Session) => void;
}

/** The latest state of one mounted shell, for everything that acts on it outside the drawing. */
export interface ShellCore {
  state: Store<ShellState>;
  host: ShellHost;
  /** False once the shell is gone: replies that come later belong to nobody. */
  alive: boolean;
}

export function createShellCore(host: ShellHost): ShellCore {
  const { tab, nav } = shellSlots.restorePlace ?? { tab: 'home', nav: null };
  const state = createStore<ShellState>({
    tab,
    nav,
    settingsPage: null,
    editFromProfile: false,
    ringsOpen: false,
    ringOverride: undefined,
    myAvatar: { avatar_kind: null, avatar_ref: null },
    convo: null,
    profileUser: null,
    profileSettled: false,
    createFlow: null,
    shareCard: null,
    securityOpen: false,
    directCall: null,
    groupCall: null,
    posting: false,
    storyUpload: null,
    voiceProcessing: null,
    storyViewer: null,
    launch: null,
    highlightStory: null,
    notifCount: 0,
    msgCount: 0,
    mountedTabs: new Set<Tab>(['home']),
    feedKey: 0,
    storyRefreshKey: 0,
    profileRefreshKey: 0,
    threadRefreshKey: 0,
    messagesRefreshKey: 0,
    switchToChatsKey: 0,
  });
  return { state, host, alive: true };
}

/** Before anything that the new drawing started runs: it must find the newest session. */
export function giveHost(core: ShellCore, host: ShellHost): void {
  core.host = host;
}

/** The shell stands, until the answer is called. */
export function begin(core: ShellCore): () => void {
  core.alive = true;
  return () => {
    core.alive = false;
  };
}

export function change(core: ShellCore, changes: Partial<ShellState>): void {
  core.state.set((held) => ({ ...held, ...changes }));
}

export function bump(core: ShellCore, ...keys: RefreshKey[]): void {
  core.state.set((held) => {
    const next = { ...held };
    for (const key of keys) next[key] += 1;
    return next;
  });
}

/** Runs a read for the session in force; its answer counts only while the shell still stands for that session. */
export async function readFor<T>(
  core: ShellCore,
  read: (token: string) => Promise<T>,
  take: (reply: T) => void,
): Promise<void> {
  const { token } = core.host.session;
  if (!token) return;
  const reply = await read(token).catch(() => undefined);
  if (reply !== undefined && core.alive && core.host.session.token === token) take(reply);
}

/** Pages change the session at different moments: each change goes on top of the newest record. */
export function changeUser(core: ShellCore, changes: Partial<Session['user']>): void {
  const { session } = core.host;
  replaceSession(core, { ...session, user: { ...session.user, ...changes } });
}

function replaceSession(core: ShellCore, session: Session): void {
  core.host = { ...core.host, session };
  core.host.onSessionChange(session);
  // What is stored is whose app opens next time: a page that answers late must not bring its account back.
  if (core.alive) void saveSession(session);
}
