import * as SecureStore from 'expo-secure-store';

/**
 * Secrets under the protection of the system's keystore. Keys are made of letters, digits, ".", "_" and "-";
 * any other key is refused. A read that fails may succeed the next time: only null says that nothing is there.
 */
export function available(): Promise<boolean> {
  return SecureStore.isAvailableAsync();
}

export function get(key: string): Promise<string | null> {
  return SecureStore.getItemAsync(key);
}

export function set(key: string, value: string): Promise<void> {
  return SecureStore.setItemAsync(key, value);
}

export function remove(key: string): Promise<void> {
  return SecureStore.deleteItemAsync(key);
}
