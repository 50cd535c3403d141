import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';

export default defineConfig({
  testDir: './tests/app',
  // The tests run in the browser's half of the capabilities, too.
  tsconfig: './tests/browser.tsconfig.json',
  outputDir: './test-results/app',
  fullyParallel: true,
  // As many as this process may use, which can be fewer than the machine has.
  workers: availableParallelism(),
  // A test waits for what it means; these only end what hangs, also on a busy machine.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  // A second try decides; the summary says how many needed one, and those are to be mended.
  retries: 1,
  reporter: [['list'], ['json', { outputFile: process.env.KIVO_APP_REPORT || './test-results/app.json' }]],
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    permissions: ['microphone', 'camera'],
    actionTimeout: 60_000,
    // Tracing takes as much of the processor as the tests: `--trace on` when one is looked into.
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: process.env.KIVO_CHROMIUM || undefined,
      args: [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        '--autoplay-policy=no-user-gesture-required',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
      ],
    },
  },
});
