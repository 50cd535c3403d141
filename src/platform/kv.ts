import AsyncStorage from '@react-native-async-storage/async-storage';

/** Texts that stay on the phone. Nothing that protects an account belongs here: see `secure`. */
export function get(key: string): Promise<string | null> {
  return AsyncStorage.getItem(key);
}

export function set(key: string, value: string): Promise<void> {
  return AsyncStorage.setItem(key, value);
}

export function remove(key: string): Promise<void> {
  return AsyncStorage.removeItem(key);
}
