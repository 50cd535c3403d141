// Starts the app as people do, twice: what somebody writes in the first run, somebody else reads in the second.
import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { fail, findBrowser, ROOT } from './prepare.mjs';

const WORDS = 'Will this still be here tomorrow?';
/** Only for what hangs: a new machine builds the client first, and a busy one takes its time. */
const START_MS = 10 * 60_000;
const STEP_MS = 3 * 60_000;
const executablePath = findBrowser() || undefined;
const data = mkdtempSync(join(tmpdir(), 'kivo-start-'));
/** The process groups of starts that haven't ended. */
const running = new Set();

process.on('exit', () => {
  for (const group of running) endGroup(group, 'SIGKILL');
  rmSync(data, { recursive: true, force: true, maxRetries: 5 });
});
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(1));

const first = await start();
await first.visit(0, async (page) => {
  const answered = page.waitForResponse((reply) => reply.url().endsWith('/posts/comment') && reply.ok());
  await page.getByPlaceholder(/^Add a comment/).fill(WORDS);
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await answered;
});
await first.stop();

const second = await start();
await second.visit(1, (page) => page.getByText(WORDS, { exact: true }).waitFor());
await second.kill();
console.log('The app starts, ends and starts again with all that was written.');

async function start() {
  const env = { ...process.env, KIVO_DATA: data, KIVO_PORT: '0' };
  const npm = spawn('npm', ['start'], { cwd: ROOT, env, detached: true, stdio: ['ignore', 'pipe', 'pipe'] });
  running.add(npm.pid);
  let output = '';
  // It has ended when nobody is left who could print anything.
  const ended = new Promise((resolve) => npm.once('close', () => resolve(running.delete(npm.pid))));
  const ready = new Promise((resolve) => {
    for (const stream of [npm.stdout, npm.stderr]) {
      stream.setEncoding('utf8').on('data', (text) => {
        output += text;
        const [, address] = /^Kivo runs on (\S+);/m.exec(output) ?? [];
        const [, names, password] = /^Sign in as (.+) with the password (\S+)\n/m.exec(output) ?? [];
        if (address && password) resolve({ address, names: names.split(', '), password });
      });
    }
  });
  const found = await within(START_MS, Promise.race([ready, ended]));
  if (!found?.address)
    fail(`"npm start" ${found ? 'ended' : 'hangs'} before the app could be used:\n${output}`);

  return {
    /** Somebody signs in with a new browser, and opens the comments of the first post. */
    async visit(person, act) {
      const browser = await chromium.launch({ executablePath });
      const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
      page.setDefaultTimeout(STEP_MS);
      await page.goto(found.address);
      await page.getByRole('button', { name: 'I already have an account' }).click();
      await page.getByLabel('Username or email').fill(found.names[person]);
      await page.getByLabel('Password', { exact: true }).fill(found.password);
      await page.getByLabel('Password', { exact: true }).press('Enter');
      await page
        .getByRole('button', { name: /^\d+ comments?$/ })
        .first()
        .click();
      await act(page);
      await browser.close();
    },
    /** As Ctrl-C in a terminal does. */
    async stop() {
      endGroup(npm.pid, 'SIGINT');
      if (!(await within(STEP_MS, ended))) fail(`"npm start" goes on after Ctrl-C:\n${output}`);
    },
    /** As `kill` does, which reaches npm alone. */
    async kill() {
      npm.kill();
      if (!(await within(STEP_MS, ended))) fail(`"npm start" goes on after it was killed:\n${output}`);
    },
  };
}

function endGroup(group, signal) {
  try {
    process.kill(-group, signal);
  } catch {
    // It has ended by itself.
  }
}

function within(time, promise) {
  return Promise.race([promise, new Promise((resolve) => setTimeout(resolve, time).unref())]);
}
