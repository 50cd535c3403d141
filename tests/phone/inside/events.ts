/*
 * Lets the native side call into the script. Modules are registered as functions that are run anew
 * at each call, an unknown module or method is passed over, and emit sends device events the same
 * way.
 */
import { safely } from './engine';

const callable = new Map<string, () => Record<string, (...given: unknown[]) => void>>();

/** React Native hands its own modules over, for Android to call. */
export function takeCallable(name: string, module: () => Record<string, () => void>): void {
  callable.set(name, module);
}

export function callScript(module: string, name: string, ...given: unknown[]): void {
  safely(() =>
    callable
      .get(module)?.()
      [name]?.(...given),
  );
}

export const emit = (event: string, body: unknown): void =>
  callScript('RCTDeviceEventEmitter', 'emit', event, body);
