import { Fragment, type ReactNode } from 'react';
import { LEVELS } from '#/lib/levels';
import { memo } from '#/lib/memo';
import { useStore } from '#/lib/store';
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
import type { PageProps } from './actions';
import { PageFrame } from './PageFrame';
import type { SettingsPage } from './types';

/** The settings with the pages that open over them. */
export const SettingsPages = memo(function SettingsPages({ session, core, act }: PageProps) {
  const inSettings = useStore(core.state, ({ nav }) => nav === 'settings');
  const settingsPage = useStore(core.state, (at) => at.settingsPage);
  const ringsOpen = useStore(core.state, (at) => at.ringsOpen);
  const ringOverride = useStore(core.state, (at) => at.ringOverride);
  const securityOpen = useStore(core.state, (at) => at.securityOpen);
  const page = inSettings ? settingsPage : null;
  const frame = (id: SettingsPage, screen: ReactNode) => (
    <PageFrame open={page === id} level={LEVELS.page} onClose={act.closeSettingsPage}>
      {screen}
    </PageFrame>
  );
  const closes = { session, onClose: act.closeSettingsPage };
  const rules = page === 'guidelines' || page === 'childsafety';
  const pages: Record<SettingsPage, ReactNode> = {
    guidelines: (
      <PageFrame open={rules} level={LEVELS.page} onClose={act.closeSettingsPage}>
        <GuidelinesScreen
          open={rules}
          initialTab={page === 'childsafety' ? 'child' : 'rules'}
          onClose={act.closeSettingsPage}
        />
      </PageFrame>
    ),
    // The other tab of the guidelines.
    childsafety: null,
    support: frame(
      'support',
      <SupportScreen open={page === 'support'} token={session.token} onBack={act.closeSettingsPage} />,
    ),
    admin: frame(
      'admin',
      <AdminScreen {...closes} open={page === 'admin'} onOpenProfile={act.openFromAdmin} />,
    ),
    editProfile: (
      <>
        <PageFrame open={page === 'editProfile'} level={LEVELS.page} onClose={act.closeEditProfile}>
          <EditProfileScreen
            open={page === 'editProfile'}
            session={session}
            ringOverride={ringOverride}
            onClose={act.closeEditProfile}
            onOpenRings={act.openRings}
            onSaved={act.profileSaved}
          />
        </PageFrame>
        <PageFrame open={ringsOpen && page === 'editProfile'} level={LEVELS.page} onClose={act.closeRings}>
          <RingsScreen
            open={ringsOpen && page === 'editProfile'}
            session={session}
            onClose={act.closeRings}
            onRingChanged={act.ringChanged}
          />
        </PageFrame>
      </>
    ),
    password: frame('password', <ChangePasswordScreen {...closes} open={page === 'password'} />),
    changeEmail: frame(
      'changeEmail',
      <ChangeEmailScreen {...closes} open={page === 'changeEmail'} onSaved={act.userChanged} />,
    ),
    timeManagement: frame(
      'timeManagement',
      <TimeManagementScreen {...closes} open={page === 'timeManagement'} />,
    ),
    sessions: frame('sessions', <SessionsScreen {...closes} open={page === 'sessions'} />),
  };
  return (
    <>
      <PageFrame open={inSettings} level={LEVELS.page} onClose={act.closeNav}>
        <SettingsScreen
          open={inSettings}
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
      </PageFrame>
      {Object.entries(pages).map(([id, screen]) => (
        <Fragment key={id}>{screen}</Fragment>
      ))}
      <PageFrame open={securityOpen} level={LEVELS.page} onClose={act.closeSecurity}>
        <SecurityScreen
          visible={securityOpen}
          session={session}
          onClose={act.closeSecurity}
          onChanged={act.securityChanged}
        />
      </PageFrame>
    </>
  );
});
