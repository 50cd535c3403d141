import type { Convo } from '#/lib/chat/convo';
import { findPeer, isPeer } from '#/lib/chat/findPeer';
import { shieldNextTap } from '#/lib/nextTap';
import { isSame, type Person } from '#/lib/person';
import { hideProfileShell, showProfileShell } from '#/lib/profileShell';
import { hideKeyboard } from '#/platform/keyboard';
import { refreshMsgCount } from './badges';
import { bump, change, type ShellCore } from './core';
import { waitsOf } from './waits';

/** The page with the name slides in first; building the profile would hold it up. */
const PROFILE_DELAY_MS = 250;
const PROFILE_UNDER_CHAT_MS = 260;
const READS_MS = 900;

export function openThread(core: ShellCore, convo: Convo): void {
  change(core, { convo, chatOverProfile: core.state.get().profileUser !== null });
}

/**
 * Opens a conversation from outside the shell's pages: whatever would cover it closes. It comes over a profile that is
 * closing, too, if `chatOverProfile` says so.
 */
export function openChat(core: ShellCore, convo: Convo, chatOverProfile: boolean): void {
  change(core, { profileUser: null, nav: null, convo, chatOverProfile });
}

export function closeThread(core: ShellCore): void {
  hideKeyboard();
  change(core, { convo: null });
}

/** Fails with what keeps the person from being found. */
export async function messageFromProfile(core: ShellCore, person: Person): Promise<void> {
  const { token } = core.host.session;
  if (!token) return;
  const { profileUser } = core.state.get();
  const user = isPeer(person) ? person : await findPeer(token, person);
  if (!core.alive || core.state.get().profileUser !== profileUser) return;
  change(core, { convo: { thread_id: null, fromProfile: true, user }, chatOverProfile: true });
  setTimeout(() => closeUser(core), PROFILE_UNDER_CHAT_MS);
}

/** Several reads in a row are counted once. */
export function threadRead(core: ShellCore): void {
  const held = waitsOf(core);
  clearTimeout(held.reads);
  held.reads = setTimeout(() => {
    refreshMsgCount(core);
    bump(core, 'messagesRefreshKey');
  }, READS_MS);
}

export function requestResolved(core: ShellCore, accepted: boolean): void {
  refreshMsgCount(core);
  bump(core, 'messagesRefreshKey');
  if (accepted) bump(core, 'switchToChatsKey');
}

export function openUser(core: ShellCore, person: Person): void {
  if (!person.username) return;
  hideKeyboard();
  const { profileUser } = core.state.get();
  if (profileUser) {
    if (isSame(profileUser, person)) return;
    change(core, { profileUser: person });
    // The page stays open: it doesn't keep the second tap of a double tap from the next person's buttons.
    shieldNextTap();
    return;
  }
  // The conversation from which the profile is opened steps down before the page with the name comes.
  change(core, { chatOverProfile: false });
  showProfileShell(person.username);
  const held = waitsOf(core);
  clearTimeout(held.profile);
  held.profile = setTimeout(() => change(core, { profileUser: person }), PROFILE_DELAY_MS);
}

export function closeUser(core: ShellCore): void {
  clearTimeout(waitsOf(core).profile);
  hideProfileShell();
  change(core, { profileUser: null });
}

export function profileChanged(core: ShellCore): void {
  bump(core, 'threadRefreshKey', 'messagesRefreshKey');
  refreshMsgCount(core);
}
