import { Linking } from 'react-native';

/** Whether something on this phone opens the address. Apps are asked for by their scheme ("whatsapp:"). */
export function canOpenLink(address: string): Promise<boolean> {
  return Linking.canOpenURL(address);
}

export async function openLink(address: string): Promise<void> {
  await Linking.openURL(address);
}
