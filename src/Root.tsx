import { useEffect, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DoubleTapShield } from './components/overlay/DoubleTapShield';
import { playEntrance } from './components/motion/Enter';
import { outOfReach } from './components/page/outOfReach';
import type { SessionReply } from './contract/auth';
import { BackPlaceContext, useBackPlace } from './lib/backLayers';
import { LEVELS } from './lib/levels';
import { onNotificationTap } from './lib/push/push';
import { markAppReady } from './lib/startup';
import { useStore } from './lib/store';
import { useQuietUpdates } from './lib/updates/updates';
import { areDraftsLeft, isBusy } from './lib/unsavedWork';
import { readyMediaKeyFor } from './media';
import { answerKeys } from './platform/keys';
import { askBeforeLeaving } from './platform/page';
import { AuthNavigator } from './screens/auth/AuthNavigator';
import { BootSplash } from './screens/intro/Splash';
import { Shell } from './screens/shell/Shell';
import {
  addAnotherAccount,
  cancelAdding,
  enterNew,
  logout,
  switchAccount,
  updateSession,
} from './session/accounts';
import { boot } from './session/boot';
import { checkExpiry } from './session/expiry';
import { followToken, reportStart } from './session/followToken';
import { followLooks } from './session/looks';
import { accountsState } from './session/state';
import { followAccounts, handOffTap } from './session/tapHandoff';
import { setAuthExpiredHandler } from './social';

/** Shows the signed-in app, or the way into it. */
export function Root() {
  const { booting, session, accounts, mediaKeyEpoch, addingAccount } = useStore(accountsState);
  const token = session?.token;

  useEffect(() => {
    setAuthExpiredHandler(checkExpiry);
    void boot();
    const ends = [
      followAccounts(),
      followLooks(),
      onNotificationTap(handOffTap),
      askBeforeLeaving(() => isBusy() || areDraftsLeft()),
      answerKeys(),
    ];
    return () => {
      setAuthExpiredHandler(null);
      ends.forEach((end) => end());
    };
  }, []);
  useQuietUpdates();
  useEffect(() => (booting ? undefined : markAppReady()), [booting]);
  useEffect(() => void followToken(accountsState.get().session), [token]);
  useEffect(() => reportStart(token), [token]);

  if (booting) return <BootSplash />;
  if (!session) {
    const onAuthed = (reply: SessionReply) => {
      playEntrance();
      return enter(reply);
    };
    return <AuthNavigator onAuthed={onAuthed} />;
  }
  return (
    <View style={styles.fill}>
      <View style={styles.fill} {...outOfReach(addingAccount)}>
        {/* Another session or another key in the pictures' addresses needs every screen afresh. */}
        <Shell
          key={`${session.token}:${mediaKeyEpoch}`}
          session={session}
          accounts={accounts ?? []}
          onLogout={() => void logout(session)}
          onSwitchAccount={switchAccount}
          onAddAccount={addAnotherAccount}
          onSessionChange={updateSession}
        />
      </View>
      {addingAccount ? (
        <OverShell>
          <AuthNavigator onAuthed={enter} onCancel={cancelAdding} />
        </OverShell>
      ) : (
        <DoubleTapShield />
      )}
    </View>
  );
}

/** Back asks what lies here before all pages of the app beneath. */
function OverShell({ children }: { children: ReactNode }) {
  const place = useBackPlace(true, LEVELS.signIn);
  return (
    <View style={styles.over}>
      <BackPlaceContext value={place}>{children}</BackPlaceContext>
    </View>
  );
}

/** Waits for the key of the account's pictures first: if it came later, the shell would be built a second time. */
async function enter(reply: SessionReply): Promise<void> {
  await readyMediaKeyFor(reply.token, reply.user.user_id).catch(() => false);
  enterNew(reply);
}

const styles = StyleSheet.create({ fill: { flex: 1 }, over: { ...StyleSheet.absoluteFill, zIndex: 1 } });
