import { expect, test, vi } from 'vitest';
import type * as Tasks from './tasks';

type Run = (input: Tasks.TaskInput) => Promise<unknown>;

/** A phone with the app behind others, and the package's native half: timers run only during a headless task. */
const phone = vi.hoisted(() => {
  const headless = new Map<string, () => () => Promise<void>>();
  const work = new Map<string, Run>();
  const timers: (() => void)[] = [];
  let isAwake = false;
  let running = 0;
  const register = (name: string, task: () => () => Promise<void>) => void headless.set(name, task);
  const sleep = () => void (isAwake = false);
  return {
    register,
    define(name: string, run: Run) {
      // The bundler runs a package when it is first used.
      if (work.size === 0) register('expo-task-manager', () => async () => {});
      work.set(name, run);
    },
    timer: () => new Promise<void>((fire) => timers.push(fire)),
    async push(name: string, data: unknown) {
      running += 1;
      if (running === 1) {
        isAwake = true;
        void headless.get('expo-task-manager')?.()().then(sleep);
      }
      await work.get(name)?.({ data, error: null });
      running -= 1;
      if (running === 0) sleep();
    },
    /** A frame of the screen: timers that are due fire. */
    async frame() {
      await new Promise(setImmediate);
      if (isAwake) for (const fire of timers.splice(0)) fire();
      await new Promise(setImmediate);
    },
    isAwake: () => isAwake,
  };
});
vi.mock('react-native', () => ({
  AppRegistry: { registerHeadlessTask: phone.register },
  LogBox: { ignoreLogs: () => undefined },
}));
vi.mock('expo-task-manager', () => ({ defineTask: phone.define }));
vi.mock('expo-background-task', () => ({ BackgroundTaskResult: {} }));

const { defineTask } = await vi.importActual<typeof Tasks>('./tasks.ts');

test('behind other apps the timers run until the last of several pushes is done with', async () => {
  const done: unknown[] = [];
  defineTask('update', async () => {});
  defineTask('push', async ({ data }) => {
    for (let left = data as number; left > 0; left -= 1) await phone.timer();
    done.push(data);
  });
  void phone.push('push', 1);
  void phone.push('push', 2);
  await phone.frame();
  expect(done).toEqual([1]);
  await phone.frame();
  expect(done).toEqual([1, 2]);
  expect(phone.isAwake()).toBe(false);
  void phone.push('push', 1);
  await phone.frame();
  expect(done).toEqual([1, 2, 1]);
  expect(phone.isAwake()).toBe(false);
});
