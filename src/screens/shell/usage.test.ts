import { beforeEach, expect, test, vi } from 'vitest';
import { social } from '#/social';
import { trackUsage } from './usage';

const app = vi.hoisted(() => ({ now: 'active', tell: (_: string) => undefined as void }));
vi.mock('#/platform/appState', () => ({
  activity: () => app.now,
  onActivity: (listener: (now: string) => void) => {
    app.tell = listener;
    return () => undefined;
  },
}));

const reports: [number, string][] = [];
beforeEach(() => {
  reports.length = 0;
  app.now = 'active';
  vi.useFakeTimers();
  vi.restoreAllMocks();
  vi.spyOn(social, 'usageLog').mockImplementation(async (_, seconds, day) => {
    reports.push([seconds, day]);
    return {};
  });
  return () => vi.useRealTimers();
});

test('whole seconds in front are reported under the day on which they began', async () => {
  vi.setSystemTime(new Date(2024, 2, 5, 23, 59, 50));
  const stop = trackUsage(() => 'token');
  await vi.advanceTimersByTimeAsync(59_500);
  app.tell('background');
  await vi.advanceTimersByTimeAsync(3_600_000);
  stop();
  expect(reports).toEqual([
    [20, '2024-03-05'],
    [20, '2024-03-06'],
    [19, '2024-03-06'],
  ]);
});

test('time during which the computer sleeps doesn’t count', async () => {
  const stop = trackUsage(() => 'token');
  await vi.advanceTimersByTimeAsync(10_000);
  vi.setSystemTime(Date.now() + 8 * 3_600_000);
  await vi.advanceTimersByTimeAsync(30_000);
  stop();
  expect(reports.map(([seconds]) => seconds)).toEqual([20, 20]);
});

test('what could not be sent goes with the next report; nothing counts in the background', async () => {
  app.now = 'background';
  const stop = trackUsage(() => 'token');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reports).toEqual([]);
  vi.mocked(social.usageLog).mockRejectedValueOnce(new Error('no network'));
  app.tell('active');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reports.reduce((sum, [seconds]) => sum + seconds, 0)).toBe(60);
  stop();
});
