import { isLoaded, loadAsync, type FontSource } from 'expo-font';

export function isFontLoaded(family: string): boolean {
  return isLoaded(family);
}

/** Loads a font file (`require('….ttf')`) under a family name of its own. Fails when the file can't be read. */
export function loadFont(family: string, file: FontSource): Promise<void> {
  return loadAsync(family, file);
}
