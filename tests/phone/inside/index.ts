import { emit, takeCallable } from './events';
import { describe, prepareEngine, stopAll } from './engine';
import { expo, picker } from './expo';
import { host } from './host';
import { reactModule } from './reactModules';
import { sounds } from './sound';
import { allViews, cursor, fabric, tell, ROW } from './views';

// A phone's whole native side, made before the app's own script runs in the same engine.

prepareEngine();
const anything: object = new Proxy(() => undefined, {
  get: (_, name) => (name === 'then' ? undefined : () => ({})),
});
const described = (name: string) => ({
  uiViewClassName: name,
  bubblingEventTypes: {},
  directEventTypes: {},
  validAttributes: {},
  NativeProps: {},
  Commands: {},
});
Object.assign(globalThis, {
  expo,
  nativeFabricUIManager: fabric,
  __turboModuleProxy: reactModule,
  nativeModuleProxy: new Proxy(
    {},
    // The one with this name stands for all of Expo's where they can't be had directly.
    {
      get: (_, name) =>
        typeof name === 'string' && name !== 'NativeUnimoduleProxy'
          ? (reactModule(name) ?? undefined)
          : undefined,
    },
  ),
  RN$registerCallableModule: takeCallable,
  RN$LegacyInterop_UIManager_getConstants: () => ({ ViewManagerNames: [] }),
  RN$LegacyInterop_UIManager_getConstantsForViewManager: described,
  RN$LegacyInterop_UIManager_getDefaultEventTypes: () => described(''),
  __nativeComponentRegistry__hasComponent: () => true,
  // What these two packages move, they move on threads of their own.
  _REANIMATED_VERSION_CPP: host.versions.reanimated,
  _WORKLETS_VERSION_CPP: host.versions.worklets,
  __workletsModuleProxy: anything,
  __reanimatedModuleProxy: new Proxy(anything, {
    get: (all, name) => (name === 'getSettledUpdates' ? () => [] : Reflect.get(all, name)),
  }),
});

// The script says what is to happen with errors that nobody caught: the app's own log takes them.
type Report = (error: unknown) => void;
let errorUtils: Record<'reportError' | 'reportFatalError', Report>;
Object.defineProperty(globalThis, 'ErrorUtils', {
  get: () => errorUtils,
  set(given: typeof errorUtils) {
    const { reportError, reportFatalError } = given;
    const tellFirst = (report: Report) => (error: unknown) => {
      host.fault(describe(error));
      report(error);
    };
    errorUtils = Object.assign(given, {
      reportError: tellFirst(reportError),
      reportFatalError: tellFirst(reportFatalError),
    });
  },
});

declare global {
  var RN$AppRegistry: { runApplication(name: string, surface: object): void };
}

export { allViews, cursor, emit, picker, ROW, sounds, stopAll, tell };

/** After the app's script has run. */
export function start(): void {
  RN$AppRegistry.runApplication('main', { rootTag: 1, initialProps: {}, fabric: true, concurrentRoot: true });
}

/** The user leaves the app for a while, or comes back. */
export const leave = (away: boolean): void =>
  emit('appStateDidChange', { app_state: away ? 'background' : 'active' });
