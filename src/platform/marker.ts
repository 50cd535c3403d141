import * as SecureStore from 'expo-secure-store';

/** Small texts that the very next start of the app's logic can read at once, before anything is drawn. */
export function get(key: string): string | null {
  return SecureStore.getItem(key);
}

export function set(key: string, value: string): void {
  SecureStore.setItem(key, value);
}

export function remove(key: string): void {
  SecureStore.deleteItemAsync(key).catch(() => undefined);
}
