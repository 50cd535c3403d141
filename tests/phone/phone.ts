import { build } from 'esbuild';
import { randomBytes } from 'node:crypto';
import {
  appendFileSync,
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createContext, Script } from 'node:vm';
import type { Host } from './inside/host';
import type * as Inside from './inside/index';
import type { Shadow } from './inside/views';
import { readNativeNames } from './nativeNames';

const ROOT = join(__dirname, '..', '..');
const APP = join(ROOT, 'dist-phone', '_expo', 'static', 'js', 'android');
/** Ends what hangs. */
const PATIENCE_MS = 60_000;
const LOOK_MS = 25;
/** A calm tap; nobody taps again sooner. */
const TAP_MS = 170;
const BETWEEN_TAPS_MS = 400;

const natives = readNativeNames();
const version = (name: string) =>
  (JSON.parse(readFileSync(join(ROOT, 'node_modules', name, 'package.json'), 'utf8')) as { version: string })
    .version;
const scripts = prepareScripts();

async function prepareScripts() {
  const { outputFiles } = await build({
    entryPoints: [join(__dirname, 'inside', 'index.ts')],
    bundle: true,
    write: false,
    globalName: 'phone',
  });
  const app = join(APP, readdirSync(APP).find((name) => name.endsWith('.js')) ?? '');
  return [
    new Script(outputFiles[0]?.text ?? '', { filename: 'phone.js' }),
    new Script(readFileSync(app, 'utf8'), { filename: 'app.js' }),
  ] as const;
}

export type Name = string | RegExp;
interface Tap {
  /** How long the finger stays. */
  hold?: number;
  x?: number;
  /** Which one of several, from the first. */
  index?: number;
}

/**
 * The app's own JavaScript for Android, with React Native's, in an engine of its own. What is native only answers:
 * nothing is drawn, and every view says that it stands at the same place.
 */
export class Phone {
  /** All that must not happen; each test ends by looking. */
  readonly faults: string[] = [];
  private readonly folder = mkdtempSync(join(tmpdir(), 'kivo-phone-'));
  private inside: typeof Inside | null = null;
  private lastTap = 0;
  private written = 0;
  /** Each call that waits for its answer, with what ends it. */
  private readonly calls = new Map<() => void, string>();

  /** Starts the app, or starts it again: what it has stored is still there. */
  async start(): Promise<void> {
    this.stop();
    process.on('unhandledRejection', this.notice);
    const [native, app] = await scripts;
    const context = createContext({ host: this.host() });
    native.runInContext(context);
    this.inside = context.phone as typeof Inside;
    app.runInContext(context);
    this.inside.start();
  }

  /** What the app has stored when it starts. */
  keep(texts: Record<string, string>): void {
    writeFileSync(join(this.folder, 'stored.json'), JSON.stringify(Object.entries(texts)));
  }

  end(): void {
    this.stop();
    rmSync(this.folder, { recursive: true, force: true });
  }

  private stop(): void {
    this.inside?.stopAll();
    this.inside = null;
    // What was sent arrives all the same.
    for (const [hangUp, method] of this.calls) if (method === 'GET') hangUp();
    this.calls.clear();
    process.off('unhandledRejection', this.notice);
  }

  private readonly notice = (reason: unknown) =>
    void this.faults.push(String((reason as Partial<Error> | null)?.stack ?? reason));

  private get app(): typeof Inside {
    if (!this.inside) throw new Error('The phone is off');
    return this.inside;
  }

  /** What a finger could reach. */
  reachable(): Shadow[] {
    return this.app.allViews(({ props }) => {
      const isHidden = props.importantForAccessibility === 'no-hide-descendants';
      const { disabled } = (props.accessibilityState ?? {}) as { disabled?: boolean };
      return (
        !isHidden &&
        !disabled &&
        props.pointerEvents !== 'none' &&
        props.display !== 'none' &&
        props.opacity !== 0
      );
    });
  }

  all(name: Name): Shadow[] {
    const isIt = (text: string) => (name instanceof RegExp ? name.test(text) : text === name);
    return this.reachable().filter((view) => namesOf(view).some(isIt));
  }

  /** What can be pressed, or is written on it. */
  private buttons(name: Name): Shadow[] {
    const parts = new Set<Shadow>();
    const add = (view: Shadow) => void (parts.add(view), view.children.forEach(add));
    this.reachable().filter(isButton).forEach(add);
    return this.all(name).filter((view) => parts.has(view));
  }

  texts(): string[] {
    return this.reachable().flatMap(({ viewName, props }) =>
      viewName === 'RCTRawText' ? String(props.text) : [],
    );
  }

  /** Waits until it is there; of several the last, which lies over the others. */
  see(name: Name): Promise<Shadow> {
    return this.find(() => this.all(name).at(-1), name);
  }

  private find(look: () => Shadow | undefined, name: Name): Promise<Shadow> {
    return until(look, () => `${name} is not there, but ${this.texts().slice(-40).join(' / ')}`);
  }

  async tap(what: Name | Shadow, { hold = TAP_MS, x = 195, index = -1 }: Tap = {}): Promise<void> {
    await pause(this.lastTap + BETWEEN_TAPS_MS - Date.now());
    const isName = typeof what === 'string' || what instanceof RegExp;
    const view = isName ? await this.find(() => this.buttons(what).at(index), what) : what;
    const { touch } = this;
    touch(view, 'topTouchStart', x);
    await pause(hold);
    touch(view, 'topTouchEnd', x);
    this.lastTap = Date.now();
  }

  readonly touch = (view: Shadow, type: string, x: number, y = this.app.ROW.y + 10): void => {
    const finger = {
      identifier: 0,
      target: view.tag,
      pageX: x,
      pageY: y,
      locationX: x,
      locationY: y - this.app.ROW.y,
      timestamp: performance.now(),
    };
    const down = type === 'topTouchEnd' ? [] : [finger];
    this.app.tell(view, type, { ...finger, touches: down, targetTouches: down, changedTouches: [finger] });
  };

  async type(name: Name, text: string): Promise<void> {
    this.write(await this.see(name), text);
  }

  write(field: Shadow, text: string): void {
    this.app.tell(field, 'topFocus');
    this.app.tell(field, 'topChange', { text, eventCount: (this.written += 1) });
  }

  /** Whether the cursor stands in this field. */
  hasCursor(field: Shadow): boolean {
    return this.app.cursor.at === field.tag;
  }

  /** The phone's own button. */
  back(): void {
    this.app.emit('hardwareBackPress', null);
  }

  tell(view: Shadow, type: string, event: object): void {
    this.app.tell(view, type, event);
  }

  leave(away: boolean): void {
    this.app.leave(away);
  }

  /** Ends the app in the background, once it has stored this text, and starts it again. */
  async endInBackground(text: string): Promise<void> {
    this.leave(true);
    const stored = join(this.folder, 'stored.json');
    await until(
      () => readFileSync(stored, 'utf8').includes(text),
      () => `${text} is not stored`,
    );
    await this.start();
  }

  /** The camera and the gallery stay open until the app has ended. */
  losePicker(): void {
    this.app.picker.isLost = true;
  }

  /** What the camera, the gallery and the recorder have left among the app's files, with all copies. */
  taken(): string[] {
    const files = readdirSync(this.folder, { recursive: true, withFileTypes: true });
    return files.flatMap((file) => (file.isFile() && !file.name.endsWith('.json') ? [file.name] : []));
  }

  /** The sound that is playing. */
  sound() {
    return this.app.sounds.findLast(({ playing }) => playing);
  }

  private host(): Host {
    return {
      natives,
      folder: this.folder,
      voice: join(ROOT, 'server', 'demo', 'voices', 'vinyl.m4a'),
      photo: join(ROOT, 'tests', 'app', 'media', 'photo.jpg'),
      versions: {
        reanimated: version('react-native-reanimated'),
        worklets: version('react-native-worklets'),
      },
      setTimeout,
      clearTimeout: (timer) => clearTimeout(timer as NodeJS.Timeout),
      now: () => performance.now(),
      randomBytes,
      atob,
      btoa,
      utf8: (text) => Buffer.from(text),
      text: (bytes, encoding) => Buffer.from(bytes).toString(encoding),
      files: {
        read: (path) => readFileSync(path),
        write: (path, content, append) => (append ? appendFileSync : writeFileSync)(path, content),
        copy: copyFileSync,
        remove: (path) => rmSync(path, { recursive: true }),
        list: (path) =>
          readdirSync(path, { withFileTypes: true }).map((entry) => ({
            name: entry.name,
            isDirectory: entry.isDirectory(),
          })),
        size(path) {
          const found = statSync(path, { throwIfNoEntry: false });
          return found && (found.isDirectory() ? null : found.size);
        },
        makeFolder: (path) => mkdirSync(path, { recursive: true }),
      },
      request: (call, done) => {
        const hangUp = send(call, (...answer) => {
          if (this.calls.delete(hangUp)) done(...answer);
        });
        this.calls.set(hangUp, call.method);
        return hangUp;
      },
      fault: (what) => void this.faults.push(what),
    };
  }
}

/** What people and screen readers know it by. */
export function namesOf(view: Shadow): string[] {
  const { accessibilityLabel, placeholder, accessible } = view.props;
  const hasText = accessible || view.viewName === 'RCTText';
  return [accessibilityLabel, placeholder, hasText && textOf(view)].filter(
    (name) => typeof name === 'string',
  );
}

export const isButton = ({ props }: Shadow) => props.accessible === true || props.focusable === true;

function textOf({ viewName, props, children }: Shadow): string {
  return viewName === 'RCTRawText' ? String(props.text) : children.map(textOf).join('');
}

export const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Looks until there is something. */
export async function until<T>(look: () => T, missing: () => string): Promise<NonNullable<T>> {
  for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await pause(LOOK_MS)) {
    const found = look();
    if (found) return found;
  }
  throw new Error(missing());
}

const send: Host['request'] = ({ url, method, headers, body }, done) => {
  const call = request(url, { method, headers: Object.fromEntries(headers) }, (reply) => {
    const parts: Buffer[] = [];
    reply.on('data', (part: Buffer) => parts.push(part));
    reply.on('end', () => {
      const told = Object.entries(reply.headers).map(([name, value]) => [name, String(value)]);
      const body = Buffer.concat(parts);
      done(
        { status: reply.statusCode ?? 0, headers: Object.fromEntries(told) as Record<string, string>, body },
        '',
      );
    });
  });
  call.on('error', ({ message }) => done(null, message));
  call.end(body);
  return () => call.destroy();
};
