/** Kept apart from the entries of `kv`, which may have the same names. */
const PREFIX = 'marker.';

export function get(key: string): string | null {
  return localStorage.getItem(PREFIX + key);
}

export function set(key: string, value: string): void {
  localStorage.setItem(PREFIX + key, value);
}

export function remove(key: string): void {
  localStorage.removeItem(PREFIX + key);
}
