import { isLoaded, loadAsync } from 'expo-font';

export function isFontLoaded(family: string): boolean {
  return isLoaded(family);
}

/** Loads a font file (`require('….ttf')`) under a family name of its own. Fails when the file can't be read. */
export function loadFont(family: string, file: number): Promise<void> {
  return loadAsync(family, file);
}

/** As a text's `fontFamily`: letters that the font lacks, and all until it has come, are the system's. */
export function orSystem(family: string): string {
  return family;
}
