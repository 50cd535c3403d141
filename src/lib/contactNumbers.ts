import { askForContacts, contactNumbers, contactsPermission } from '#/platform/contacts';
import { Unavailable } from '#/platform/unavailable';

export interface ContactReadResult {
  granted: boolean;
  /** This app can't read contacts at all. */
  unavailable: boolean;
  error?: string | null;
  numbers: string[];
}

/** null without the permission, which is never asked for. */
export async function readContactNumbersIfGranted(): Promise<string[] | null> {
  try {
    return (await contactsPermission()) === 'granted' ? await contactNumbers() : null;
  } catch {
    return null;
  }
}

export async function readContactPhoneNumbers(): Promise<ContactReadResult> {
  const refused = { granted: false, unavailable: false, numbers: [] };
  try {
    if ((await askForContacts()) !== 'granted') return refused;
    return { granted: true, unavailable: false, numbers: await contactNumbers() };
  } catch (error) {
    if (error instanceof Unavailable) return { ...refused, unavailable: true, error: null };
    return { ...refused, error: error instanceof Error ? error.message : String(error) };
  }
}
