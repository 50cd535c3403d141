import { createStore } from '#/lib/store';
import * as kv from '#/platform/kv';

const KEY = 'group_pins';

const pins = createStore<readonly string[]>([]);
let reading: Promise<void> | null = null;

/** The groups that stand first in the list. The phone remembers them, for all of its accounts together. */
export const groupPins = { get: pins.get, subscribe: pins.subscribe };

export function readGroupPins(): Promise<void> {
  return (reading ??= read());
}

export async function toggleGroupPin(groupId: string): Promise<void> {
  await readGroupPins();
  pins.set((held) => (held.includes(groupId) ? held.filter((id) => id !== groupId) : [...held, groupId]));
  await kv.set(KEY, JSON.stringify(pins.get())).catch(() => undefined);
}

async function read(): Promise<void> {
  try {
    const stored: unknown = JSON.parse((await kv.get(KEY)) ?? '[]');
    if (Array.isArray(stored)) pins.set(stored.filter((id) => typeof id === 'string'));
  } catch {
    // Nothing is pinned.
  }
}
