import { requireOptionalNativeModule } from 'expo';

/** A native module by its name; null in a build without it. */
export function nativeModule<T>(name: string): T | null {
  return requireOptionalNativeModule<T>(name);
}
