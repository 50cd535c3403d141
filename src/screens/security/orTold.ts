import { showToast } from '#/lib/toastBus';

const TOLD_MS = 4_000;

/** Who has left the page by the time that a change fails would believe that it has worked: they are told, too. */
export async function orTold<T>(change: Promise<T>, isHere: () => boolean, what: string): Promise<T> {
  try {
    return await change;
  } catch (failure) {
    if (!isHere()) showToast(`Your ${what} may not have been changed`, TOLD_MS);
    throw failure;
  }
}
