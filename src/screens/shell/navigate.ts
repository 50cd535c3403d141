import type { Tab } from '#/lib/shellSlots';
import { refreshAccount } from './account';
import { change, type ShellCore } from './core';
import type { SettingsPage } from './types';
import { setVisibleTab } from './visibleTab';

/** No page over the tabs, and none that was open over the settings waits for the next visit there. */
const NO_PAGE = { nav: null, settingsPage: null, editFromProfile: false };

/**
 * Closes what lay over the tabs before the last one was chosen, if that is still to come. On a busy phone two quick taps
 * come in one go: a page that the second one opens must not close with those.
 */
let finishChange: (() => void) | undefined;

/** The tab shows at once; what lay over the tabs closes a turn later. */
export function changeTab(core: ShellCore, tab: Tab): void {
  finishChange?.();
  setVisibleTab(tab);
  const finish = () => {
    clearTimeout(timer);
    finishChange = undefined;
    change(core, { ...NO_PAGE, tab, convo: null, profileUser: null });
  };
  const timer = setTimeout(finish);
  finishChange = finish;
}

export function openMessages(core: ShellCore): void {
  finishChange?.();
  change(core, { ...NO_PAGE, nav: 'messages', convo: null, profileUser: null });
}

export function openNotifications(core: ShellCore): void {
  finishChange?.();
  change(core, { ...NO_PAGE, nav: 'notifications', convo: null, profileUser: null });
}

export function openSettings(core: ShellCore): void {
  finishChange?.();
  change(core, { nav: 'settings' });
}

export function closeNav(core: ShellCore): void {
  change(core, NO_PAGE);
}

export function openSettingsPage(core: ShellCore, settingsPage: SettingsPage): void {
  change(core, { settingsPage });
  // Another phone may have changed what these begin with.
  if (settingsPage === 'password' || settingsPage === 'changeEmail') void refreshAccount(core);
}

export function editProfileFromProfile(core: ShellCore): void {
  finishChange?.();
  change(core, { nav: 'settings', settingsPage: 'editProfile', editFromProfile: true });
}

/** Back to where the page was opened from: the list of settings or, from the editor, the own profile. */
export function closeSettingsPage(core: ShellCore): void {
  const { nav, editFromProfile } = core.state.get();
  change(core, { ...NO_PAGE, nav: editFromProfile ? null : nav });
}

/** Only the rings: the editor stays. */
export function closeRings(core: ShellCore): void {
  if (core.state.get().settingsPage === 'rings') openSettingsPage(core, 'editProfile');
}
