export function nativeModule<T>(_name: string): T | null {
  return null;
}
