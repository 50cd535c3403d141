// Whether every word reaches whom it was meant for, on simulated days with bad lines and restarts. A seed is a day:
// KIVO_DAY=17 npm run bench -- days    tells all that happened on it.
// KIVO_DAYS=10000 npm run bench -- days    goes through so many.
import { fork } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join } from 'node:path';
import { spendDay, type Outcome } from '../../tests/days/day';
import { loadPrograms } from '../../tests/days/parts';
import { spendYesterday } from '../../tests/days/yesterday';
import { print, sized } from '../figures';

interface Report extends Pick<Outcome, 'faults'> {
  seed: number;
  cpuMs: number;
}

const SHOWN = 12;
/** What ran on a day stays in memory: some 6 MB. */
const DAYS_IN_A_PROGRAM = 100;

async function main() {
  const told = Number(process.env.KIVO_DAY);
  if (process.send) return void (await work());
  if (told) return void (await tell(told));

  const days = Number(process.env.KIVO_DAYS) || sized(500, 16);
  const begun = performance.now();
  const reports = await spread(days);
  const failed = reports
    .filter(({ faults }) => faults.length > 0)
    .sort((one, other) => one.seed - other.seed);
  print('days', days, '');
  print('work for a day', reports.reduce((sum, { cpuMs }) => sum + cpuMs, 0) / days, 'ms');
  print('all of them', (performance.now() - begun) / 1000, 's');
  print('days with a fault', failed.length, '');
  for (const { seed, faults } of failed.slice(0, SHOWN)) console.log(`  day ${seed}: ${faults[0]}`);
  if (failed.length > SHOWN)
    console.log(
      `  and ${failed
        .slice(SHOWN)
        .map(({ seed }) => seed)
        .join(' ')}`,
    );
  if (failed.length > 0) process.exitCode = 1;
}

async function prepare() {
  const folder = mkdtempSync(join(tmpdir(), 'kivo-days-'));
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }));
  const programs = await loadPrograms();
  const evening = await spendYesterday(programs, folder);
  return (seed: number) => spendDay(programs, evening, seed);
}

async function tell(seed: number): Promise<void> {
  const { log, faults } = await (await prepare())(seed);
  console.log([...log, '', ...faults].join('\n'));
  if (faults.length > 0) process.exitCode = 1;
}

/** Each processor has a program of its own, which takes the next day when it is done with one. */
async function spread(days: number): Promise<Report[]> {
  const reports: Report[] = [];
  let next = 1;
  const runOne = () =>
    new Promise<void>((resolve, reject) => {
      const helper = fork(__filename);
      let left = DAYS_IN_A_PROGRAM;
      const give = () => {
        left -= 1;
        if (next <= days && left >= 0) helper.send(next++);
        else helper.disconnect();
      };
      helper.on('message', (report: Report | 'ready') => {
        if (report !== 'ready') reports.push(report);
        give();
      });
      helper.on('exit', (code) => (code === 0 ? resolve() : reject(new Error('a day ended its program'))));
    });
  const runOn = async () => {
    while (next <= days) await runOne();
  };
  await Promise.all(Array.from({ length: Math.min(availableParallelism(), days) }, runOn));
  return reports;
}

async function work(): Promise<void> {
  // Nobody waits for its days any more, or there are none left.
  process.on('disconnect', () => process.exit());
  const spend = await prepare();
  process.on('message', async (seed: number) => {
    const before = process.cpuUsage();
    const { faults } = await spend(seed);
    const { user, system } = process.cpuUsage(before);
    process.send?.({ seed, faults, cpuMs: (user + system) / 1000 } satisfies Report);
  });
  process.send?.('ready');
}

void main();
