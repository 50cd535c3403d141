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
  const ringOverride = useStore(core.state, (at) => at.ringOverride);
  const page = inSettings ? settingsPage : null;
  const frame = (id: SettingsPage, screen: ReactNode) => (
    <PageFrame open={page === id} level={LEVELS.page} onClose={act.closeSettingsPage}>
      {screen}
    </PageFrame>
  );
  const closes = { session, onClose: act.closeSettingsPage };
  const edits = page === 'editProfile' || page === 'rings';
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
      <PageFrame open={edits} level={LEVELS.page} onClose={act.closeSettingsPage}>
        <EditProfileScreen
          open={edits}
          session={session}
          ringOverride={ringOverride}
          onClose={act.closeSettingsPage}
          onOpenRings={() => act.openSettingsPage('rings')}
          onSaved={act.profileSaved}
        />
      </PageFrame>
    ),
    rings: (
      <PageFrame open={page === 'rings'} level={LEVELS.page} onClose={act.closeRings}>
        <RingsScreen
          open={page === 'rings'}
          session={session}
          onClose={act.closeRings}
          onRingChanged={act.ringChanged}
        />
      </PageFrame>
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
    security: frame(
      'security',
      <SecurityScreen {...closes} visible={page === 'security'} onChanged={act.securityChanged} />,
    ),
  };
  return (
    <>
      <PageFrame open={inSettings} level={LEVELS.page} onClose={act.closeNav}>
        <SettingsScreen
          open={inSettings}
          session={session}
          onClose={act.closeNav}
          onOpen={act.openSettingsPage}
          onOpenUser={act.openUser}
          onLogout={act.logout}
        />
      </PageFrame>
      {Object.entries(pages).map(([id, screen]) => (
        <Fragment key={id}>{screen}</Fragment>
      ))}
    </>
  );
});
