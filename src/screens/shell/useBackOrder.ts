import { useEffect } from 'react';
import { hideKeyboard } from '#/platform/keyboard';
import { isGroupChatOpen } from '#/lib/chat/openGroup';
import { isProfileShellUp } from '#/lib/profileShell';
import { onBack } from '#/platform/back';
import { endGroupCall, hangUpCall } from './calls';
import { change, type ShellCore, type ShellState } from './core';
import { closeEditProfile, closeNav } from './frame';
import { closeUser } from './overlays';

/** Closes the innermost thing that the shell has open. Answers false for what takes the button itself. */
export function pressBack(core: ShellCore): boolean {
  const at = core.state.get();
  if (at.highlightStory) change(core, { highlightStory: null });
  else if (at.storyViewer) return false;
  else if (at.directCall) hangUpCall(core);
  else if (at.groupCall) endGroupCall(core);
  else if (at.securityOpen) change(core, { securityOpen: false });
  else if (at.profileUser || isProfileShellUp()) closeUser(core);
  else if (at.convo) {
    hideKeyboard();
    change(core, { convo: null });
  } else if (at.createFlow && !liesUnderPage(at)) change(core, { createFlow: null, shareCard: null });
  else if (at.settingsPage === 'editProfile') closeEditProfile(core);
  else if (at.settingsPage) change(core, { settingsPage: null });
  else if (at.nav === 'messages' && isGroupChatOpen()) return false;
  else if (at.nav) closeNav(core);
  else if (at.tab === 'home') return false;
  else change(core, { tab: 'home' });
  return true;
}

/** The composers open from the tabs: a page that is open as well has come over them, by a tapped notification. */
function liesUnderPage({ createFlow, nav }: ShellState): boolean {
  return nav !== null && createFlow !== 'story';
}

/**
 * After each change the shell listens anew, and so comes before the screens that the change has opened. Not for
 * calls: they come and go by themselves, and a sheet that was open before one must keep its turn.
 */
export function useBackOrder(core: ShellCore, state: ShellState): void {
  const { highlightStory, storyViewer, securityOpen, profileUser, convo } = state;
  const { createFlow, settingsPage, editFromProfile, nav, tab } = state;
  useEffect(
    () => onBack(() => pressBack(core)),
    [
      core,
      highlightStory,
      storyViewer,
      securityOpen,
      profileUser,
      convo,
      createFlow,
      settingsPage,
      editFromProfile,
      nav,
      tab,
    ],
  );
}
