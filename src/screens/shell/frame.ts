import type { Tab } from '#/lib/shellSlots';
import { change, type ShellCore } from './core';
import type { SettingsPage } from './types';
import { setVisibleTab } from './visibleTab';

/** The tab shows at once; what lay over the tabs closes a turn later. */
export function changeTab(core: ShellCore, tab: Tab): void {
  setVisibleTab(tab);
  setTimeout(() => change(core, { tab, convo: null, profileUser: null, nav: null }));
}

export function openMessages(core: ShellCore): void {
  change(core, { nav: 'messages', convo: null, profileUser: null });
}

export function openNotifications(core: ShellCore): void {
  change(core, { nav: 'notifications', convo: null, profileUser: null });
}

export function closeNav(core: ShellCore): void {
  change(core, { nav: null, settingsPage: null, editFromProfile: false });
}

export function openSettingsPage(core: ShellCore, settingsPage: SettingsPage): void {
  change(core, { settingsPage });
}

export function editProfileFromProfile(core: ShellCore): void {
  change(core, { nav: 'settings', settingsPage: 'editProfile', editFromProfile: true });
}

/** Back to where the editor was opened from: the settings or the own profile. */
export function closeEditProfile(core: ShellCore): void {
  const { nav, editFromProfile } = core.state.get();
  change(core, { settingsPage: null, editFromProfile: false, nav: editFromProfile ? null : nav });
}
