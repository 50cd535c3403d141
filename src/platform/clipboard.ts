import { setStringAsync } from 'expo-clipboard';

/** Fails when the text didn't reach the clipboard. */
export async function copyText(text: string): Promise<void> {
  if (!(await setStringAsync(text))) throw new Error('The clipboard did not take the text');
}
