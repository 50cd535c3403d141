import type { Permission } from './permission';
import { Unavailable } from './unavailable';

/** Browsers show no page the address book. */
export const HAS_CONTACTS: boolean = false;

export async function contactsPermission(): Promise<Permission> {
  return 'denied';
}

export async function askForContacts(): Promise<Permission> {
  throw new Unavailable('Contacts are');
}

export async function contactNumbers(): Promise<string[]> {
  throw new Unavailable('Contacts are');
}
