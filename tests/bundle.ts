/*
 * Builds one part of the client with esbuild, in memory, as a script for a browser page, replacing
 * React Native and Node globals on the way.
 */
import { build, type BuildOptions } from 'esbuild';
import { join } from 'node:path';

/** A part of the client by itself, as a script for a page. */
export async function bundle(
  part: Pick<BuildOptions, 'entryPoints' | 'stdin' | 'globalName'>,
): Promise<string> {
  // With `write: false` the result exists only in `outputFiles`; `.web` extensions come first so
  // that a web variant wins.
  const { outputFiles } = await build({
    ...part,
    bundle: true,
    write: false,
    jsx: 'automatic',
    alias: { 'react-native': 'react-native-web', '#': join(__dirname, '..', 'src') },
    resolveExtensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.js'],
    define: {
      'process.env.NODE_ENV': '"production"',
      'process.env': '{}',
      __DEV__: 'false',
      global: 'window',
    },
  });
  return outputFiles[0]?.text ?? '';
}
