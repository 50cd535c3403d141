import { AdminScreen } from '../moderation/AdminScreen';
import { GuidelinesScreen } from '../moderation/GuidelinesScreen';
import { SupportScreen } from '../moderation/SupportScreen';
import { EditProfileScreen } from '../profiles/EditProfileScreen';
import { RingsScreen } from '../profiles/RingsScreen';
import { ChangeEmailScreen } from '../security/ChangeEmailScreen';
import { ChangePasswordScreen } from '../security/ChangePasswordScreen';
import { SecurityScreen } from '../security/SecurityScreen';
import { SessionsScreen } from '../security/SessionsScreen';
import { SettingsScreen } from '../settings/SettingsScreen';
import { TimeManagementScreen } from '../settings/TimeManagementScreen';
import type { ShellProps } from './actions';

/** The settings with the pages that open over them. */
export function SettingsPages({ session, state, act }: ShellProps) {
  const { nav, settingsPage, ringsOpen, ringOverride, securityOpen } = state;
  const page = nav === 'settings' ? settingsPage : null;
  const closes = { session, onClose: act.closeSettingsPage };
  return (
    <>
      <SettingsScreen
        open={nav === 'settings'}
        session={session}
        onClose={act.closeNav}
        onOpenSecurity={act.openSecurity}
        onOpenGuidelines={act.openGuidelines}
        onOpenChildSafety={act.openChildSafety}
        onOpenAdmin={act.openAdmin}
        onOpenSupport={act.openSupport}
        onOpenEditProfile={act.openEditProfile}
        onOpenPassword={act.openPassword}
        onOpenSessions={act.openSessions}
        onOpenChangeEmail={act.openChangeEmail}
        onOpenTimeManagement={act.openTimeManagement}
        onOpenUser={act.openUser}
        onLogout={act.logout}
      />
      <GuidelinesScreen
        open={page === 'guidelines' || page === 'childsafety'}
        initialTab={page === 'childsafety' ? 'child' : 'rules'}
        onClose={act.closeSettingsPage}
      />
      <SupportScreen open={page === 'support'} token={session.token} onBack={act.closeSettingsPage} />
      <AdminScreen {...closes} open={page === 'admin'} onOpenProfile={act.openFromAdmin} />
      <EditProfileScreen
        open={page === 'editProfile'}
        session={session}
        ringOverride={ringOverride}
        onClose={act.closeEditProfile}
        onOpenRings={act.openRings}
        onSaved={act.profileSaved}
      />
      <RingsScreen
        open={ringsOpen && page === 'editProfile'}
        session={session}
        onClose={act.closeRings}
        onRingChanged={act.ringChanged}
      />
      <ChangePasswordScreen {...closes} open={page === 'password'} />
      <ChangeEmailScreen {...closes} open={page === 'changeEmail'} onSaved={act.userChanged} />
      <TimeManagementScreen {...closes} open={page === 'timeManagement'} />
      <SessionsScreen {...closes} open={page === 'sessions'} />
      <SecurityScreen
        visible={securityOpen}
        session={session}
        onClose={act.closeSecurity}
        onChanged={act.securityChanged}
      />
    </>
  );
}
