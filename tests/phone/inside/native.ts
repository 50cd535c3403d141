import type { NativeNames } from '../nativeNames';
import { host } from './host';

export type Answers = Record<string, unknown>;

function missing(module: string, name: string): undefined {
  host.fault(`Android has no ${module}.${name}`);
}

/** Fills in what a test doesn't need to answer, and refuses answers for what Android hasn't got. */
export function complete(module: string, target: object, names: NativeNames, answers: Answers): void {
  for (const [name, kind] of names.functions) {
    if (!(name in target))
      define(target, name, kind === 'promise' ? () => Promise.resolve(null) : () => undefined);
  }
  for (const [name, answer] of Object.entries(answers)) {
    if (typeof answer === 'function' && !names.functions.has(name) && !names.classes.has(name))
      missing(module, name);
    define(target, name, answer);
  }
}

const define = (target: object, name: string, value: unknown) =>
  Object.defineProperty(target, name, { value, writable: true, configurable: true, enumerable: true });

/** Values and classes that only another system has are undefined here. */
const VALUE = /^([A-Z]\w+|forceTouchAvailable)$/;

/** Tells when the app asks for a function that isn't there, also where it would catch the error that follows. */
export function watched<T extends object>(module: string, target: T, { hasMore, values }: NativeNames): T {
  return new Proxy(target, {
    get(from, name, receiver) {
      if (typeof name === 'string' && !(name in from || hasMore || values.has(name) || VALUE.test(name))) {
        if (name !== 'then') missing(module, name);
      }
      return Reflect.get(from, name, receiver);
    },
  });
}
