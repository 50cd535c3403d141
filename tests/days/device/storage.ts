/** The store of a phone that a day has made: each request takes its time, one after another. */
declare const device: { inStore<T>(work: (texts: Map<string, string>) => T): Promise<T> };

const read = (key: string) => (texts: Map<string, string>) => texts.get(key) ?? null;

export default {
  getItem: (key: string) => device.inStore(read(key)),
  multiGet: (keys: string[]) =>
    device.inStore((texts) => keys.map((key): [string, string | null] => [key, read(key)(texts)])),
  multiSet: (entries: [string, string][]) =>
    device.inStore((texts) => entries.forEach(([key, text]) => texts.set(key, text))),
  multiRemove: (keys: string[]) => device.inStore((texts) => keys.forEach((key) => texts.delete(key))),
};
