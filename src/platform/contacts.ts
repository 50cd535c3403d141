import { nativeModule } from './nativeModule';
import type { Permission } from './permission';
import { Unavailable } from './unavailable';

/** An app that is too old to read them says so when it is asked to. */
export const HAS_CONTACTS: boolean = true;

/** Never asks. */
export async function contactsPermission(): Promise<Permission> {
  return hasAddressBook() ? (await (await load()).getPermissionsAsync()).status : 'denied';
}

/** Shows the system's question if the person was never asked. Unavailable in an app that is too old for it. */
export async function askForContacts(): Promise<Permission> {
  return (await (await load()).requestPermissionsAsync()).status;
}

/** Every phone number of the address book, written as it stands there, in the order the phone gives them. */
export async function contactNumbers(): Promise<string[]> {
  const { Contact, ContactField } = await load();
  const people = await Contact.getAllDetails([ContactField.PHONES]);
  return people.flatMap(({ phones }) => (phones ?? []).map(({ number }) => number ?? '')).filter(Boolean);
}

/** An installed app that is older than this code may lack the native part, and the package can't load there. */
function hasAddressBook(): boolean {
  return nativeModule('ExpoContactsNext') !== null;
}

async function load() {
  if (!hasAddressBook()) throw new Unavailable('Contacts are');
  return import('expo-contacts');
}
