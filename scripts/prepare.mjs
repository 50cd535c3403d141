// What has to stand before anything of this project runs: packages, the built web client, a browser.
// Plain Node: this file runs before the packages are there.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));
const INSTALL_STAMP = join(ROOT, 'node_modules', '.kivo-installed');
const NO_FFMPEG_STAMP = join(ROOT, 'node_modules', '.kivo-no-ffmpeg');
const BROWSERS = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];
const WEB_SOURCES = [
  'index.ts',
  'app.json',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
  'tsconfig.json',
  'src',
  'assets',
  'public',
];

/** Ends the program with one sentence. */
export function fail(sentence) {
  console.error(sentence);
  process.exit(1);
}

export function checkNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    fail(`Kivo needs Node 20.19 or newer; this is ${process.versions.node}.`);
  }
}

export function installPackages() {
  const wanted = hashOf(['package-lock.json']);
  const installed = hasPackages() ? readOr(INSTALL_STAMP) : '';
  if (installed === wanted) return;
  console.log('Installing packages ...');
  // Should this not reach its end, the next one begins anew.
  rmSync(INSTALL_STAMP, { force: true });
  const command = installed ? 'install' : 'ci';
  const { status } = runNpm([command, '--ignore-scripts', '--no-audit', '--no-fund', '--loglevel=error']);
  if (status !== 0 || !hasPackages()) fail('The packages could not be installed; the lines above say why.');
  // Of their install scripts only the phone's app needs one, which unpacks a library with the system's tar.
  const unpacked = runNpm(['rebuild', 'react-native-libsodium', '--loglevel=silent'], { stdio: 'ignore' });
  if (unpacked.status !== 0) console.warn('The app for phones can only be built where there is tar.');
  writeFileSync(INSTALL_STAMP, wanted);
}

function hasPackages() {
  return ['tsx', 'expo'].every((name) => existsSync(join(ROOT, 'node_modules', name, 'package.json')));
}

/**
 * Builds the browser client when its sources changed. The old one is served until the new one stands.
 * With the widget gallery it goes into a folder of its own, for the tests.
 */
export async function buildWeb({ gallery = false } = {}) {
  const web = join(ROOT, gallery ? 'dist-gallery' : 'dist');
  const stamp = join(web, '.sources');
  const wanted = hashOf(WEB_SOURCES, clientSettings());
  if (readOr(stamp) === wanted) return;
  console.log(
    gallery ? 'Building the browser client with its gallery ...' : 'Building the browser client ...',
  );
  const fresh = `${web}.new`;
  rmSync(fresh, { recursive: true, force: true });
  const built = await runAside(
    process.execPath,
    [bin('expo'), 'export', '--platform', 'web', '--output-dir', fresh],
    {
      env: {
        ...process.env,
        CI: '1',
        EXPO_OFFLINE: '1',
        EXPO_NO_TELEMETRY: '1',
        EXPO_PUBLIC_GALLERY: gallery ? '1' : '',
      },
    },
  );
  if (built.status !== 0) {
    process.stderr.write(built.output);
    fail('The browser client could not be built; the lines above say why.');
  }
  writeFileSync(join(fresh, '.sources'), wanted);
  rmSync(web, { recursive: true, force: true });
  renameSync(fresh, web);
}

/**
 * ffmpeg cuts the videos. Where this program may install it, that goes on beside other work, until the promise is
 * kept. The server runs without it too, and says what is missing. Where no answer comes for 10 s, no later start tries
 * again.
 */
export async function installFfmpeg() {
  if (onPath(['ffmpeg', 'ffmpeg.exe']) || process.getuid?.() !== 0 || !onPath(['apt-get'])) return;
  if (existsSync(NO_FFMPEG_STAMP)) return;
  console.log('Installing ffmpeg for the videos, meanwhile ...');
  const apt = 'apt-get -q -o Acquire::Retries=0 -o Acquire::http::Timeout=10';
  // One shell does it all, as this program stands still while it installs packages. 124 is the code of `timeout`.
  const install = `
    said=$(timeout --foreground 10 ${apt} update)
    case $?$said in
      124*Get:* | 124*Hit:*) ${apt} update ;;
      124*) exit 124 ;;
    esac
    ${apt} install -y --no-install-recommends ffmpeg`;
  const { status } = await runAside('sh', ['-c', `(${install}) >/dev/null 2>&1`], {
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LC_ALL: 'C' },
  });
  if (status === 124) writeFileSync(NO_FFMPEG_STAMP, '');
}

/**
 * A Chromium for the app tests: a setting, the system's, else one that is installed now. The one without any windows
 * of its own comes first: it takes half of the processor.
 */
export function findBrowser() {
  const named = process.env.KIVO_CHROMIUM;
  if (named && !existsSync(named)) fail(`KIVO_CHROMIUM is "${named}", where there is no browser.`);
  const found = named || onPath(BROWSERS);
  if (found) return found;
  console.log('Installing a browser for the app tests ...');
  if (process.getuid?.() === 0 && onPath(['apt-get'])) {
    run('apt-get', ['update', '-qq']);
    for (const name of ['chromium-headless-shell', 'chromium']) {
      run('apt-get', ['install', '-y', '-qq', name, 'fonts-noto-color-emoji'], {
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
        stdio: ['ignore', 'ignore', 'inherit'],
      });
      const installed = onPath([name]);
      if (installed) return installed;
    }
  }
  const { status } = run(process.execPath, [bin('@playwright/test', 'playwright'), 'install', 'chromium']);
  if (status !== 0) fail('The app tests need a Chromium. Install one, or name its path in KIVO_CHROMIUM.');
  return '';
}

/** The script behind a package's command, run with this Node: works without a shell on every system. */
export function bin(name, command = name) {
  const require = createRequire(join(ROOT, 'package.json'));
  const manifest = require.resolve(`${name}/package.json`);
  const { bin: commands } = JSON.parse(readFileSync(manifest, 'utf8'));
  return join(manifest, '..', typeof commands === 'string' ? commands : commands[command]);
}

export function run(command, args, options = {}) {
  return spawnSync(command, args, {
    cwd: ROOT,
    stdio: 'inherit',
    encoding: 'utf8',
    maxBuffer: 1 << 28,
    ...options,
  });
}

/** Runs beside others, at most as long as this program; what it prints comes in one piece at its end. */
export function runAside(command, args, options = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, { cwd: ROOT, stdio: ['ignore', 'pipe', 'pipe'], ...options });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) {
      stream.setEncoding('utf8').on('data', (text) => (output += text));
    }
    const end = () => child.kill();
    process.once('exit', end);
    child.on('close', (status, signal) => {
      process.off('exit', end);
      resolve({ status, signal, output });
    });
  });
}

/**
 * With the npm that runs this, where one does: on Windows its command is no program that could be run. Ctrl-C ends both,
 * npm first: if it went on beneath, it would spoil what the next start installs.
 */
function runNpm(args, options) {
  const script = process.env.npm_execpath ?? '';
  const endings = new URL('npmEndings.mjs', import.meta.url);
  const env = { ...process.env, NODE_OPTIONS: `${process.env.NODE_OPTIONS ?? ''} --import=${endings}` };
  const waitForNpm = () => undefined;
  process.on('SIGINT', waitForNpm);
  const ended = /npm-cli\.c?js$/.test(script)
    ? run(process.execPath, [script, ...args], { env, ...options })
    : run('npm', args, { env, ...options });
  process.off('SIGINT', waitForNpm);
  if (ended.signal) fail('The packages are not all installed yet; the next start begins anew.');
  return ended;
}

function onPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  for (const name of names) {
    const folder = folders.find((each) => existsSync(join(each, name)));
    if (folder) return join(folder, name);
  }
  return '';
}

function readOr(file) {
  return existsSync(file) ? readFileSync(file, 'utf8') : '';
}

/** What is built into the client beside its sources. */
function clientSettings() {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  return settings.sort().map(([name, value]) => `${name}=${value}\0`);
}

/** Changes whenever a file below these names does, or one of the texts. */
function hashOf(names, texts = []) {
  const hash = createHash('sha256');
  for (const name of names) addTo(hash, name);
  for (const text of texts) hash.update(text);
  return hash.digest('hex');
}

function addTo(hash, name) {
  const path = join(ROOT, name);
  if (!existsSync(path)) return;
  if (statSync(path).isDirectory()) {
    for (const entry of readdirSync(path).sort()) addTo(hash, join(name, entry));
    return;
  }
  if (/\.test\.tsx?$/.test(name)) return;
  hash.update(`${name}\0`).update(readFileSync(path));
}
