/*
 * Answers for the Android modules that React Native's JavaScript asks for by name, so that the app
 * runs without a device. reactModule takes the names that the host has read from the packages'
 * sources, lays the answers from the table over them, and keeps the finished module for the next
 * time. Stored texts go through one kept file, and network calls go out by the host. Their results
 * come back as events under the request's id, which stays in a shared map for as long as an answer
 * is awaited.
 */
import { animated } from './animated';
import { webRtc } from './calls';
import { later, soon, stop } from './engine';
import { callScript, emit } from './events';
import { pathOf } from './expoFiles';
import { host } from './host';
import { complete, watched, type Answers } from './native';
import { kept } from './storage';
import { fabric, HEIGHT, WIDTH } from './views';

/**
 * Physical pixels, three to a point: 390 x 844 points become 1170 x 2532. The density of 480
 * agrees with the scale, since 160 dpi is scale 1 on Android.
 */
const screen = { width: WIDTH * 3, height: HEIGHT * 3, scale: 3, fontScale: 1, densityDpi: 480 };
const constants = (values: object) => ({ getConstants: () => values });
/**
 * Read once, when this code loads, so texts that Phone.keep writes must be in the file before the
 * app starts.
 */
const stored = kept('stored.json');
/**
 * What ends a request early, by its id. An id is in here exactly while its end has not been told,
 * and the answer, the time limit and the abort rely on that.
 */
const waiting = new Map<number, () => void>();
let tasks = 0;

type Done = (error: unknown, result?: unknown) => void;

/**
 * A native module that has no entry here still exists for the app; it is completed from its names
 * alone.
 */
const answers: Record<string, Answers> = {
  PlatformConstants: constants({
    Version: 34,
    Release: '14',
    Model: 'Pixel',
    Brand: 'google',
    Manufacturer: 'Google',
    uiMode: 'normal',
    isTesting: false,
    reactNativeVersion: { major: 0, minor: 85, patch: 3 },
  }),
  SourceCode: constants({ scriptURL: 'assets://index.android.bundle' }),
  DeviceInfo: constants({
    Dimensions: { windowPhysicalPixels: screen, screenPhysicalPixels: screen },
    isEdgeToEdge: true,
  }),
  I18nManager: constants({ isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: 'en_US' }),
  StatusBarManager: constants({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
  Appearance: { getColorScheme: () => 'dark' },
  AppState: {
    ...constants({ initialAppState: 'active' }),
    getCurrentAppState: (done: (state: object) => void) => done({ app_state: 'active' }),
  },
  ExceptionsManager: {
    // Joins the message and the stack into one text, such as "boom" and below it "render:12", and
    // hands it to the host, whose list of faults makes the test fail at its end.
    reportException: (report: { message: string; stack?: { methodName: string; lineNumber: number }[] }) =>
      host.fault(
        [report.message, ...(report.stack ?? []).map((at) => `${at.methodName}:${at.lineNumber}`)].join(
          '\n    ',
        ),
      ),
  },
  AccessibilityInfo: Object.fromEntries(
    ['isReduceMotionEnabled', 'isInvertColorsEnabled', 'isGrayscaleEnabled', 'isHighTextContrastEnabled']
      .concat('isTouchExplorationEnabled', 'isAccessibilityServiceEnabled')
      .map((name) => [name, (done: (on: boolean) => void) => later(() => done(false))]),
  ),
  RNCAsyncStorage: {
    // The pairs come back in the order asked for, with null for a name that has no text.
    multiGet: (names: string[], done: Done) =>
      later(() =>
        done(
          null,
          names.map((name) => [name, stored.get(name) ?? null]),
        ),
      ),
    multiSet: (entries: [string, string][], done: Done) =>
      later(() => {
        // Each set writes the whole file, so the texts are on disk before done is called.
        for (const [name, value] of entries) stored.set(name, value);
        done(null);
      }),
    multiRemove: (names: string[], done: Done) =>
      later(() => {
        for (const name of names) stored.delete(name);
        done(null);
      }),
    getAllKeys: (done: Done) => later(() => done(null, stored.names())),
  },
  Networking: {
    // An id that has ended or was not sent is passed over.
    abortRequest: (id: number) => waiting.get(id)?.(),
    sendRequest(
      method: string,
      url: string,
      id: number,
      headers: [string, string][],
      data: { string?: string; uri?: string } | null,
      kind: string,
      _pieces: boolean,
      timeout: number,
    ) {
      // A file wins over a string, and its bytes are read before the request is sent. Without data
      // the body is undefined.
      const body = data?.uri ? host.files.read(pathOf(data.uri)) : data?.string;
      // Reads limit, which is declared further down. That works because the answer and the timer
      // both run after sendRequest has set it.
      const end = (error: string | null, late = false) => {
        stop(limit);
        waiting.delete(id);
        emit('didCompleteNetworkResponse', [id, error, late]);
      };
      const hangUp = host.request({ url, method, headers, body }, (answer, error) => {
        // An answer that comes after the time limit or an abort finds its id gone and is dropped,
        // so no request is completed twice.
        if (!waiting.has(id)) return;
        if (!answer) return end(error);
        // The order matters to the listener: status and headers first, then the body, and the
        // completion last.
        emit('didReceiveNetworkResponse', [id, answer.status, answer.headers, url]);
        emit('didReceiveNetworkData', [id, host.text(answer.body, kind === 'base64' ? 'base64' : 'utf8')]);
        end(null);
      });
      // A timeout of 0 means no limit, and -1 then takes the place of a timer.
      const limit = timeout > 0 ? later(() => end('timeout', true), timeout) : -1;
      waiting.set(id, () => {
        // The id goes before the connection is cut, because cutting it can raise an error, which
        // would otherwise be told to the app as a failed request.
        waiting.delete(id);
        stop(limit);
        hangUp();
      });
      // A file counts as sent in one step: 5000 bytes are told as 5000 of 5000.
      if (data?.uri) emit('didSendNetworkData', [id, body?.length, body?.length]);
    },
  },
  PermissionsAndroid: {
    checkPermission: () => Promise.resolve(true),
    requestPermission: () => Promise.resolve('granted'),
    requestMultiplePermissions: (names: string[]) =>
      Promise.resolve(Object.fromEntries(names.map((name) => [name, 'granted']))),
  },
  ImageLoader: {
    getSize: () => Promise.resolve([1080, 1350]),
    getSizeWithHeaders: () => Promise.resolve({ width: 1080, height: 1350 }),
    prefetchImage: () => Promise.resolve(true),
    queryCache: () => Promise.resolve({}),
  },
  KivoCalls: {
    // Tasks are numbered from 1, so two starts don't share an id.
    start: () => later(() => callScript('AppRegistry', 'startHeadlessTask', (tasks += 1), 'KivoCall', {})),
  },
  NativeAnimatedModule: animated,
  WebRTCModule: webRtc,
};

/** Written in C++, so no Android source names them. */
const engine: Record<string, object> = {
  NativeMicrotasksCxx: { queueMicrotask: soon },
  NativeDOMCxx: {
    ...fabric,
    linkRootNode: (root: number) => ({ root }),
    getParentNode: () => null,
    getChildNodes: () => [],
    isConnected: () => true,
  },
  // Each flag stays as the package sets it.
  NativeReactNativeFeatureFlagsCxx: new Proxy({}, { get: () => () => undefined }),
};

/**
 * Keeps one object for each name, so whoever asks again gets the same module.
 */
const made = new Map<string, object>();

/** null for what isn't on phones, as Android answers. */
export function reactModule(name: string): object | null {
  const names = host.natives.get(name);
  // Modules of the engine come first and need no names from the host. A name known to neither
  // gives null.
  if (engine[name] || !names) return engine[name] ?? null;
  const found = made.get(name);
  if (found) return found;
  const module = {};
  complete(name, module, names, answers[name] ?? {});
  // Comes after complete, so that this answer stands for modules without constants of their own:
  // reading one of them gives undefined instead of failing.
  if (!answers[name]?.getConstants) Object.assign(module, constants({}));
  const whole = watched(name, module, names);
  made.set(name, whole);
  return whole;
}
