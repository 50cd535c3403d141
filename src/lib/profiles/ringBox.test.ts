import { beforeEach, expect, test, vi } from 'vitest';
import { createRingBox } from './ringBox';

const server = vi.hoisted(() => ({ rings: vi.fn(), profile: vi.fn(), equipRing: vi.fn() }));
vi.mock('#/social', () => ({ social: server }));
const stored = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => stored.get(key) ?? null,
  set: async (key: string, value: string) => void stored.set(key, value),
}));

const NEON = { id: 'neon', name: 'Neon Kivo', need: 5, unlocked: true };
const state = (equipped: string | null, code = 'ADA') => ({ rings: [NEON], equipped, code });

beforeEach(() => {
  stored.clear();
  server.profile.mockResolvedValue({ name: 'Ada' });
});

test('a ring is celebrated once, and another account sees none of it', async () => {
  server.rings.mockResolvedValue(state(null));
  const first = createRingBox('token of ada', 'a', vi.fn());
  await first.load();
  expect(first.get().celebrated).toEqual(NEON);
  const again = createRingBox('token of ada', 'a', vi.fn());
  expect(again.get().rings?.code).toBe('ADA');
  await again.load();
  expect(again.get().celebrated).toBeNull();
  expect(createRingBox('token of ben', 'b', vi.fn()).get().rings).toBeNull();
});

test('a load that began before a change leaves the new ring on', async () => {
  server.rings.mockResolvedValueOnce(state(null));
  const worn = vi.fn();
  const box = createRingBox('token of cleo', 'c', worn);
  await box.load();
  await box.load();
  expect(worn).toHaveBeenCalledOnce();
  let late = (_: unknown): void => undefined;
  server.rings.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  const loading = box.load();
  server.equipRing.mockResolvedValue(state('neon'));
  await box.equip('neon');
  late(state(null));
  await loading;
  expect(box.get().rings?.equipped).toBe('neon');
  expect(worn).toHaveBeenLastCalledWith('neon');

  server.equipRing.mockRejectedValue(new Error('no'));
  await expect(box.equip(null)).rejects.toThrow('no');
  expect(worn).toHaveBeenLastCalledWith('neon');
});
