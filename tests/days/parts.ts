/*
 * Bundles client and server in memory and wraps each bundle in a function whose parameters hide
 * the machine's globals. The build happens once and is shared, while each call of a program runs
 * all bundled modules again against the world it is given, so runs share no module state. For the
 * client, a plugin also swaps the modules that touch the device.
 */
import { build, type BuildOptions, type Plugin } from 'esbuild';
import { createRequire } from 'node:module';
import { dirname, join, resolve } from 'node:path';
import { Script } from 'node:vm';
import type * as Client from './client';
import type * as Server from '../../server/app';

/** A program whose modules are made anew for each run, with a world of the run's own in place of the machine's. */
export type Program<Exports> = (world: object, require?: (name: string) => unknown) => Exports;

export interface Programs {
  client: Program<typeof Client>;
  server: Program<typeof Server>;
}

/** Whatever tells the time, throws dice or leads out of the program. What a world lacks isn't there. */
const OF_THE_WORLD = [
  'Date',
  'Math',
  'setTimeout',
  'clearTimeout',
  'setInterval',
  'clearInterval',
  'setImmediate',
  'clearImmediate',
  'crypto',
  'performance',
  'console',
  'fetch',
  'XMLHttpRequest',
  'MessageChannel',
  'indexedDB',
  'localStorage',
  'navigator',
  'location',
  'document',
  'window',
  'HTMLElement',
  'device',
] as const;

const ROOT = resolve(__dirname, '..', '..');
const SRC = join(ROOT, 'src');
const DEVICE = join(__dirname, 'device');

/** What a phone does itself: its stores are the day's and outlive the app, and what it says is read there. */
const DEVICE_PARTS = new Map([
  [join(SRC, 'platform', 'kv'), join(SRC, 'platform', 'kv.ts')],
  [join(SRC, 'platform', 'secure'), join(DEVICE, 'secure.ts')],
  [join(SRC, 'platform', 'files'), join(DEVICE, 'files.ts')],
  [join(SRC, 'platform', 'picker'), join(DEVICE, 'picker.ts')],
  [join(SRC, 'platform', 'http'), join(DEVICE, 'http.ts')],
  [join(SRC, 'platform', 'otherTabs'), join(SRC, 'platform', 'otherTabs.ts')],
  ['@react-native-async-storage/async-storage', join(DEVICE, 'storage.ts')],
  ['libsodium-wrappers', join(DEVICE, 'sodium.ts')],
  [join(SRC, 'lib', 'toastBus'), join(DEVICE, 'toasts.ts')],
  [join(SRC, 'lib', 'appAlert'), join(DEVICE, 'alerts.ts')],
]);

const onDevice: Plugin = {
  name: 'device',
  setup({ onResolve }) {
    // Keys have no extension: "#/lib/toastBus" becomes toastBus under src/lib and is found, as is
    // a relative import that leads to the same place. Package names are looked up as they stand.
    onResolve({ filter: /^[.#]|async-storage|libsodium/ }, ({ path, importer }) => {
      const file = path.startsWith('#/')
        ? join(SRC, path.slice(2))
        : path.startsWith('.')
          ? join(dirname(importer), path)
          : path;
      // The replacements themselves import the app's own modules.
      const found = importer.startsWith(DEVICE) ? undefined : DEVICE_PARTS.get(file);
      // With undefined, esbuild resolves the import itself. The plain kv.ts and otherTabs.ts need
      // their entries because the client's extensions try .web.ts first.
      return found ? { path: found } : undefined;
    });
  },
};

/**
 * Holds the promise and not its result, so that callers who come during the build wait for the
 * same one. A failed build stays here too.
 */
let building: Promise<Programs> | undefined;

export function loadPrograms(): Promise<Programs> {
  building ??= Promise.all([
    compile<typeof Client>('client', {
      entryPoints: [join(__dirname, 'client.ts')],
      plugins: [onDevice],
      resolveExtensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.js'],
      alias: { 'react-native': 'react-native-web', '#': SRC },
    }),
    compile<typeof Server>('server', {
      entryPoints: [join(ROOT, 'server', 'app.ts')],
      platform: 'node',
      packages: 'external',
      alias: { '#': SRC },
    }),
  ]).then(([client, server]) => ({ client, server }));
  return building;
}

async function compile<Exports>(name: string, options: BuildOptions): Promise<Program<Exports>> {
  const { outputFiles } = await build({
    ...options,
    bundle: true,
    write: false,
    format: 'cjs',
    target: 'node20',
    jsx: 'automatic',
    logLevel: 'error',
    define: {
      'process.env.NODE_ENV': '"production"',
      'process.env.EXPO_PUBLIC_SERVER_URL': '"https://kivo.test"',
      __DEV__: 'false',
    },
  });
  const names = ['module', 'exports', 'require', '__dirname', 'globalThis', 'global', ...OF_THE_WORLD];
  // The line break keeps a comment at the end of the bundle from swallowing the closing brackets.
  const text = `(function (${names.join()}) {${outputFiles?.[0]?.text ?? ''}\n})`;
  // Compiled once and run in the caller's own context, so built-ins that aren't parameters, such
  // as Uint8Array, are the same on both sides.
  const run = new Script(text, { filename: `${name}.js` }).runInThisContext() as (...args: unknown[]) => void;
  // Packages left out of the server's bundle are looked up from the server's folder. They come
  // from Node's module cache, so runs share them.
  const found = createRequire(join(ROOT, 'server', 'app.ts'));
  return (world, require = found) => {
    const module = { exports: {} };
    const own = world as Record<string, unknown>;
    // The order must match that of the parameter names above. A name that the world lacks is
    // passed as undefined, which still hides the real global.
    run(
      module,
      module.exports,
      require,
      join(ROOT, 'server'),
      world,
      world,
      ...OF_THE_WORLD.map((name) => own[name]),
    );
    // Read only after the run, as the bundle puts a new object in place of the empty exports.
    return module.exports as Exports;
  };
}
