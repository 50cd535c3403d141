import type { StoryShareCard } from '#/contract/overlays';
import type { StoryItem } from '#/contract/stories';
import type { DirectCall, GroupCall } from '#/lib/calls/call';
import type { Convo } from '#/lib/chat/convo';
import type { Person } from '#/lib/person';
import { shellSlots, type Nav, type NotificationLaunch, type Tab } from '#/lib/shellSlots';
import { createLoader, type Loader } from '#/lib/serverBack';
import { createStore, type Store } from '#/lib/store';
import type { StoryOpenRequest } from '#/lib/stories/openRequest';
import { saveSession, type SavedAccount, type Session } from '#/sessionStore';
import { social } from '#/social';
import type { CreateFlow, SettingsPage } from './types';

/** Where the user is: everything that can be open. */
export interface ShellState {
  tab: Tab;
  mountedTabs: ReadonlySet<Tab>;
  nav: Nav | null;
  /** Over the list of settings. */
  settingsPage: SettingsPage | null;
  /** The editor was opened from the own profile, and not from that list. */
  editFromProfile: boolean;
  /** The ring put on or (null) taken off since the editor loaded. */
  ringOverride: string | null | undefined;
  launch: NotificationLaunch | null;
  convo: Convo | null;
  /** Whose profile is open. */
  profileUser: Person | null;
  /** The open profile has come to rest over the tabs. */
  profileSettled: boolean;
  /** The conversation was opened from the profile, and not the other way round. */
  chatOverProfile: boolean;
  createFlow: CreateFlow | null;
  shareCard: StoryShareCard | null;
  /** The shared post came from one of the pages, which are still open beneath the story. */
  shareOverPages: boolean;
  storyViewer: StoryOpenRequest | null;
  highlightStory: StoryItem | null;
}

export interface CallsState {
  directCall: DirectCall | null;
  groupCall: GroupCall | null;
}

/** What waits to be read. */
export interface CountsState {
  notifCount: number;
  msgCount: number;
}

/** Screens load again when their key changes. */
export interface RefreshState {
  storyRefreshKey: number;
  profileRefreshKey: number;
  threadRefreshKey: number;
  messagesRefreshKey: number;
  switchToChatsKey: number;
}

/** What the root hands to the shell. */
export interface ShellHost {
  session: Session;
  accounts?: SavedAccount[];
  onLogout: () => void;
  onSwitchAccount: (account: SavedAccount) => void;
  onAddAccount: () => void;
  onSessionChange: (session: Session) => void;
}

/**
 * The latest state of one mounted shell, for everything that acts on it outside the drawing. It stands for one session:
 * another one gets a shell of its own.
 */
export interface ShellCore {
  state: Store<ShellState>;
  calls: Store<CallsState>;
  counts: Store<CountsState>;
  /** Loads how many notifications are new. */
  notices: Loader;
  refresh: Store<RefreshState>;
  host: ShellHost;
  /** False once the shell is gone: replies that come later change nothing. */
  alive: boolean;
}

export function createShellCore(host: ShellHost): ShellCore {
  const { tab, nav } = shellSlots.restorePlace ?? { tab: 'home', nav: null };
  const state = createStore<ShellState>({
    tab,
    mountedTabs: new Set<Tab>(['home']),
    nav,
    settingsPage: null,
    editFromProfile: false,
    ringOverride: undefined,
    launch: null,
    convo: null,
    profileUser: null,
    profileSettled: false,
    chatOverProfile: false,
    createFlow: null,
    shareCard: null,
    shareOverPages: false,
    storyViewer: null,
    highlightStory: null,
  });
  const counts = createStore<CountsState>({ notifCount: 0, msgCount: 0 });
  const core: ShellCore = {
    state,
    calls: createStore<CallsState>({ directCall: null, groupCall: null }),
    counts,
    notices: createLoader(
      () => social.notificationsUnreadCount(core.host.session.token),
      ({ count = 0 }) => patch(counts, { notifCount: count }),
    ),
    refresh: createStore<RefreshState>({
      storyRefreshKey: 0,
      profileRefreshKey: 0,
      threadRefreshKey: 0,
      messagesRefreshKey: 0,
      switchToChatsKey: 0,
    }),
    host,
    alive: true,
  };
  return core;
}

/** Called before the effects of the new drawing run: they must find the newest session. */
export function giveHost(core: ShellCore, host: ShellHost): void {
  core.host = host;
}

/** The shell is alive until the returned function is called. */
export function begin(core: ShellCore): () => void {
  core.alive = true;
  return () => {
    core.alive = false;
  };
}

/** Leads the user elsewhere. */
export function change(core: ShellCore, changes: Partial<ShellState>): void {
  patch(core.state, changes);
}

/** Nothing is drawn again when the values are the same as before. */
export function patch<T extends object>(store: Store<T>, changes: Partial<T>): void {
  store.set((held) => {
    const names = Object.keys(changes) as (keyof T)[];
    return names.every((name) => Object.is(held[name], changes[name])) ? held : { ...held, ...changes };
  });
}

export function bump(core: ShellCore, ...keys: (keyof RefreshState)[]): void {
  core.refresh.set((held) => {
    const next = { ...held };
    for (const key of keys) next[key] += 1;
    return next;
  });
}

/** Pages change the session at different moments: each change goes on top of the newest record. */
export function changeUser(core: ShellCore, changes: Partial<Session['user']>): void {
  const before = core.host.session;
  const session = { ...before, user: { ...before.user, ...changes } };
  core.host = { ...core.host, session };
  core.host.onSessionChange(session);
  // The stored session is opened at the next start. Once its shell has gone, another one is there or the account has left
  // the phone; what is stored during a log-out, `logout` removes.
  if (core.alive) void saveSession(session);
}
