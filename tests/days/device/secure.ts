import type * as secure from '#/platform/secure';

/** The keystore of a phone that a day has made. */
declare const device: { secrets: Map<string, string> };

export const available: typeof secure.available = async () => true;
export const get: typeof secure.get = async (key) => device.secrets.get(key) ?? null;
export const set: typeof secure.set = async (key, value) => void device.secrets.set(key, value);
export const remove: typeof secure.remove = async (key) => void device.secrets.delete(key);
