import { Share } from 'react-native';

export interface Shared {
  message: string;
  link?: string;
}

/** Opens the system's share sheet; false when the person closed it without a choice, as far as the system tells. */
export async function share({ message, link }: Shared): Promise<boolean> {
  // Android's sheet takes one text.
  const result = await Share.share({ message: link ? `${message}\n${link}` : message });
  return result.action !== Share.dismissedAction;
}
