// npm test: type check, linter, unit, wire and app tests. Names given after `--` choose some of them, or `phone`.
import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { bin, buildWeb, checkNode, findBrowser, installPackages, ROOT, run, runAside } from './prepare.mjs';

checkNode();
installPackages();

const REPORTS = join(ROOT, 'test-results');
const counts = { passed: 0, failed: 0, skipped: 0 };
const broken = [];
const failures = [];
/** What uses one core only goes on beside the tests, and ends before the browsers need them all. */
const aside = [];

const kinds = {
  types: () => check('Type check', 'typescript', 'tsc', ['--noEmit']),
  lint: () => check('Linter', 'eslint', 'eslint', ['.', '--max-warnings', '0']),
  unit: () => vitest('unit'),
  wire: () => vitest('wire'),
  app: () => playwright(),
  phone: () => phone(),
};
const chosen = process.argv.slice(2);
const unknown = chosen.find((name) => !(name in kinds));
if (unknown) {
  console.error(`There are no "${unknown}" tests; choose among ${Object.keys(kinds).join(', ')}.`);
  process.exit(1);
}
// Building the app once more takes too long for each run: these come when they are asked for.
const usual = Object.keys(kinds).filter((name) => name !== 'phone');
for (const name of chosen.length > 0 ? chosen : usual) await kinds[name]();
await Promise.all(aside);

// Once more at the end: what was said of them stands far above.
for (const name of failures) console.log(`Failed: ${name}`);
if (broken.length > 0) console.log(`\nNot in order: ${broken.join(', ')}.`);
console.log(`\n${counts.passed} passed, ${counts.failed} failed, ${counts.skipped} skipped`);
process.exit(broken.length > 0 || counts.failed > 0 ? 1 : 0);

function check(title, name, command, args) {
  const done = runAside(process.execPath, [bin(name, command), ...args]).then(({ status, output }) => {
    console.log(`\n${title}: ${status === 0 ? 'in order' : `\n${output.trimEnd()}`}`);
    if (status !== 0) broken.push(title.toLowerCase());
  });
  aside.push(done);
}

function vitest(project) {
  const report = join(REPORTS, `${project}.json`);
  rmSync(report, { force: true });
  const args = [
    'run',
    '--project',
    project,
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${report}`,
  ];
  const { status } = run(process.execPath, [bin('vitest'), ...args]);
  const result = readReport(report);
  counts.passed += result?.numPassedTests ?? 0;
  counts.failed += result?.numFailedTests ?? 0;
  counts.skipped += result?.numPendingTests ?? 0;
  for (const { assertionResults } of result?.testResults ?? []) {
    for (const { status, fullName, failureMessages } of assertionResults) {
      if (status === 'failed') failures.push(`${fullName}\n${failureMessages.join('\n')}`);
    }
  }
  if (status !== 0) broken.push(`${project} tests`);
}

/** The app as phones run it, but as text: an engine that only reads bytecode isn't at hand. */
async function phone() {
  const folder = join(ROOT, 'dist-phone');
  rmSync(folder, { recursive: true, force: true });
  console.log('Building the app for phones ...');
  const args = ['export', '--platform', 'android', '--no-bytecode', '--no-minify', '--output-dir', folder];
  const { status, output } = await runAside(process.execPath, [bin('expo'), ...args], {
    env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
  });
  if (status === 0) return vitest('phone');
  console.error(output);
  broken.push('phone tests');
}

async function playwright() {
  const browser = findBrowser();
  await buildWeb({ gallery: true });
  await Promise.all(aside);
  const report = join(REPORTS, 'app.json');
  rmSync(report, { force: true });
  const { status } = run(process.execPath, [bin('@playwright/test', 'playwright'), 'test'], {
    env: { ...process.env, KIVO_CHROMIUM: browser, KIVO_APP_REPORT: report },
  });
  const stats = readReport(report)?.stats;
  counts.passed += (stats?.expected ?? 0) + (stats?.flaky ?? 0);
  counts.failed += stats?.unexpected ?? 0;
  counts.skipped += stats?.skipped ?? 0;
  if (stats?.flaky) console.log(`\n${stats.flaky} passed only at the second try: these are faults, too.`);
  if (status !== 0) broken.push('app tests');
}

function readReport(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return null;
  }
}
