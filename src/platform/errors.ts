/** Errors that nothing caught come here instead of ending the app. `fatal` is the system's own verdict. */
export function onUncaughtError(handler: (error: unknown, fatal: boolean) => void): void {
  ErrorUtils.setGlobalHandler((error: unknown, fatal) => handler(error, fatal === true));
}
