import { changeText } from '#/lib/keepText';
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
  const isPinned = !pins.get().includes(groupId);
  const change = (held: readonly string[]) => [
    ...held.filter((id) => id !== groupId),
    ...(isPinned ? [groupId] : []),
  ];
  pins.set(change);
  await changeText(KEY, (text) => JSON.stringify(change(parse(text)))).catch(() => undefined);
}

async function read(): Promise<void> {
  pins.set(parse(await kv.get(KEY).catch(() => null)));
}

function parse(text: string | null): string[] {
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(stored) ? stored.filter((id) => typeof id === 'string') : [];
  } catch {
    return [];
  }
}
