import { Asset } from 'expo-asset';

const loaded = new Set<string>();

export function isFontLoaded(family: string): boolean {
  return loaded.has(family);
}

/** The font package would take a family that the page merely knows of for loaded, and never try a failed one again. */
export async function loadFont(family: string, file: number): Promise<void> {
  const face = new FontFace(family, `url(${JSON.stringify(Asset.fromModule(file).uri)})`);
  document.fonts.add(await face.load());
  loaded.add(family);
}

export function orSystem(family: string): string {
  return `${family}, System`;
}
