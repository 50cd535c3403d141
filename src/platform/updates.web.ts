import { Unavailable } from './unavailable';
import type { ReloadScreen } from './updates';

/** A page is always the newest: the server delivers it afresh. */
export const updatesEnabled = false;
export const runsInstalledLogic = true;

export async function checkForUpdate(): Promise<boolean> {
  throw new Unavailable('Updates are');
}

export async function fetchUpdate(): Promise<boolean> {
  throw new Unavailable('Updates are');
}

export async function reloadApp(_screen?: ReloadScreen): Promise<void> {
  throw new Unavailable('Updates are');
}

export function useUpdatePending(): boolean {
  return false;
}
