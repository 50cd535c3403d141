import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const src = join(dirname(fileURLToPath(import.meta.url)), 'src');
/** Newer versions of Node have a `localStorage` of their own, which hides that of a test's page. */
const NO_STORAGE = '--no-experimental-webstorage';

export default defineConfig({
  resolve: {
    alias: [
      { find: /^#\//, replacement: `${src}/` },
      { find: /^react-native$/, replacement: 'react-native-web' },
    ],
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  define: { __DEV__: 'false' },
  test: {
    execArgv: process.allowedNodeEnvironmentFlags.has(NO_STORAGE) ? [NO_STORAGE] : [],
    // A hung test ends here; how fast something is shows in `npm run bench`, not in a limit that a busy machine fails.
    testTimeout: 90_000,
    hookTimeout: 90_000,
    expect: { poll: { timeout: 15_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['src/**/*.test.{ts,tsx}'],
        },
      },
      {
        extends: true,
        test: {
          name: 'wire',
          include: ['tests/wire/**/*.test.ts', 'server/**/*.test.ts'],
          setupFiles: ['tests/wire/setup.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'phone',
          include: ['tests/phone/**/*.test.ts'],
        },
      },
    ],
  },
});
