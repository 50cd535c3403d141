import { requireOptionalNativeModule } from 'expo';

/** A native module of this app itself, by its name; null in a build without it. */
export function nativeModule<T>(name: string): T | null {
  return requireOptionalNativeModule<T>(name);
}
