import { initE2EE } from '#/crypto/state';
import { leadElsewhere } from '#/lib/overlayCount';
import { pause } from '#/lib/pause';
import { reportTiming } from '#/lib/sendTiming';
import { onIntroDone, startupMarks } from '#/lib/startup';
import { whenNothingIsHeld } from '#/lib/unsavedWork';
import { currentMediaKey, refreshMediaKey } from '#/media';
import type { Session } from '#/sessionStore';
import { keepPlace } from './place';
import { accountsState, change, isInForce } from './state';

const REPORT_AFTER_MS = 2000;
const NEXT_TRY_MS = 3000;

let hadToken = false;
let isReported = false;

/** Starts encryption and fetches the media key for each new session, also for another one of the same user. */
export async function followToken(session: Session | null): Promise<void> {
  if (!session?.token) {
    if (hadToken) await refreshMediaKey();
    return;
  }
  hadToken = true;
  const { token, user } = session;
  initE2EE(token, user.user_id).catch(() => undefined);
  const before = currentMediaKey();
  const ask = () => refreshMediaKey(token, user.user_id).catch(() => before);
  let key = await ask();
  // Without any key no voice would be heard and no photo seen until the next start.
  while (!key) {
    await pause(NEXT_TRY_MS);
    if (!isInForce(token)) return;
    key = await ask();
  }
  if (key === before) return;
  await whenNothingIsHeld();
  // Pictures on show have the old key in their addresses.
  if (isInForce(token)) {
    keepPlace();
    // The screens are built anew, and go on with what is being written in them.
    leadElsewhere();
    change({ mediaKeyEpoch: accountsState.get().mediaKeyEpoch + 1 });
  }
}

/** Tells the server once how this start went, after everything has settled. Answers the function that gives it up. */
export function reportStart(token: string | undefined): (() => void) | undefined {
  if (!token || isReported) return undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = onIntroDone(() => {
    timer = setTimeout(() => {
      isReported = true;
      reportTiming(token, 'startup', startupMarks());
    }, REPORT_AFTER_MS);
  });
  return () => {
    stop();
    clearTimeout(timer);
  };
}
