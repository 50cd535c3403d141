import Constants from 'expo-constants';
import * as Updates from 'expo-updates';
import { Unavailable } from './unavailable';

/** What the system shows while the new logic loads. */
export interface ReloadScreen {
  backgroundColor: string;
  image: { url: string; width: number; height: number; scale: number };
}

/**
 * Whether the app's logic may be replaced over the air: only from a safe address, and only by updates whose
 * signature the system checks against the certificate of this build. The build says so in `extra.signedUpdates`,
 * since the certificate itself is not told to the logic.
 */
export const updatesEnabled =
  Updates.isEnabled &&
  Constants.expoConfig?.extra?.signedUpdates === true &&
  /^https:/i.test(Constants.expoConfig.updates?.url ?? '');

/** Whether the logic that the app was installed with is running, not a downloaded one. */
export const runsInstalledLogic = Updates.isEmbeddedLaunch;

/** Whether there is a newer update, or a way back to the installed logic: by that a bad one is withdrawn. */
export async function checkForUpdate(): Promise<boolean> {
  requireUpdates();
  const { isAvailable, isRollBackToEmbedded } = await Updates.checkForUpdateAsync();
  return isAvailable || isRollBackToEmbedded;
}

/** Downloads the newest update; true when other logic than this one is to start, and its signature was good. */
export async function fetchUpdate(): Promise<boolean> {
  requireUpdates();
  const { isNew, isRollBackToEmbedded } = await Updates.fetchUpdateAsync();
  return isNew || (isRollBackToEmbedded && !runsInstalledLogic);
}

/** Starts the logic afresh, with the newest update that was downloaded. */
export async function reloadApp(screen?: ReloadScreen): Promise<void> {
  requireUpdates();
  await Updates.reloadAsync(
    screen && {
      reloadScreenOptions: {
        ...screen,
        imageResizeMode: 'contain',
        fade: false,
        spinner: { enabled: false },
      },
    },
  );
}

/** True while a downloaded update waits to be started. */
export function useUpdatePending(): boolean {
  return Updates.useUpdates().isUpdatePending && updatesEnabled;
}

function requireUpdates(): void {
  if (!updatesEnabled) throw new Unavailable('Updates are');
}
