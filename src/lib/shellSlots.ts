import type { PushData } from '#/contract/events';
import type { NotificationTarget } from '#/contract/notifications';

// What one shell leaves behind for the next: the root builds a new one for each account.

export type Tab = 'home' | 'feed' | 'feeds' | 'profile';
/** A page over the tabs. */
export type Nav = 'messages' | 'notifications' | 'settings';

export interface ShellPlace {
  tab: Tab;
  nav: Nav | null;
}

/** A tapped notification: a push, a banner or a row of the notifications page. */
export type NotificationInput = Partial<PushData>;

/** A notification that the notifications page opens at once. */
export interface NotificationLaunch {
  n: {
    kind?: string;
    target: NotificationTarget;
    post_id: string;
    comment_id?: string;
    actor: { username: string };
  };
  /** Differs at each launch. */
  k: number;
}

export const shellSlots: {
  /** Where the user stands now. */
  place: ShellPlace;
  /** Where the next shell begins. */
  restorePlace: ShellPlace | null;
  /** The mounted shell's. */
  notificationHandler: ((tap: NotificationInput) => void) | null;
  /** Up to where the last shell's poll has heard what happened, and when it ended, in ms. */
  heard: { token: string; cursor: number; at: number } | null;
  /** Ends the mounted shell's calls, while its session still can. */
  leaveCalls: (() => void) | null;
  /** A tap that waits for the next shell. */
  pendingNotification: NotificationInput | null;
} = {
  place: { tab: 'home', nav: null },
  restorePlace: null,
  notificationHandler: null,
  heard: null,
  leaveCalls: null,
  pendingNotification: null,
};
