import { describe, expect, test, vi } from 'vitest';
import { createLoader, emitServerBack, loadSurely } from './serverBack';

const rest = () => new Promise((resolve) => setTimeout(resolve));

test('what fails is loaded again whenever the server is back, until it is there', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('No network')).mockResolvedValue('rows');
  const take = vi.fn();
  const miss = vi.fn();
  loadSurely(load, take, miss);
  await rest();
  expect(miss).toHaveBeenCalledTimes(1);
  for (let times = 0; times < 2; times += 1) {
    emitServerBack();
    await rest();
  }
  expect(load).toHaveBeenCalledTimes(2);
  expect(take.mock.calls).toEqual([['rows']]);
});

test.each([
  ['an answer', () => Promise.resolve('rows')],
  ['a failure', () => Promise.reject(new Error('No network'))],
])('%s that comes after the load was given up is ignored', async (_what, answer) => {
  const load = vi.fn(answer);
  const hear = vi.fn();
  loadSurely(load, hear, hear)();
  await rest();
  emitServerBack();
  expect(load).toHaveBeenCalledTimes(1);
  expect(hear).not.toHaveBeenCalled();
});

describe('what is loaded again', () => {
  /** A loader whose answers come when the test says so. */
  function held() {
    const asked: { resolve: (text: string) => void; reject: (failure: Error) => void }[] = [];
    const taken: string[] = [];
    const loader = createLoader(
      () => new Promise<string>((resolve, reject) => asked.push({ resolve, reject })),
      (answer) => taken.push(answer),
    );
    const answer = async (load: number, text: string) => {
      asked[load]!.resolve(text);
      await rest();
    };
    const fail = async (load: number) => {
      asked[load]!.reject(new Error('No network'));
      await rest();
    };
    return { ...loader, asked, taken, answer, fail };
  }

  test('an answer never replaces that of a later load, and a slow line shows what there is', async () => {
    const { load, taken, answer } = held();
    for (let times = 0; times < 3; times += 1) void load();
    await answer(1, 'second');
    await answer(0, 'first');
    expect(taken).toEqual(['second']);
    await answer(2, 'third');
    expect(taken).toEqual(['second', 'third']);
  });

  test('what changes while an answer is on its way is asked for anew, and otherwise not', async () => {
    const { load, changed, asked, taken, answer } = held();
    changed();
    expect(asked).toHaveLength(0);
    void load();
    changed();
    await answer(0, 'before');
    await answer(1, 'after');
    changed();
    expect([taken, asked.length]).toEqual([['after'], 2]);
  });

  test('of several loads that fail the newest alone is tried again', async () => {
    const { load, asked, taken, answer, fail } = held();
    void load();
    void load();
    await fail(1);
    await fail(0);
    emitServerBack();
    expect(asked).toHaveLength(3);
    await answer(2, 'there');
    emitServerBack();
    expect([taken, asked.length]).toEqual([['there'], 3]);
  });
});
