// npm run bench: prints the figures that must stay good. `npm run bench -- poll` measures one of them.
// With `--short` each does the least, and shows only that it still works.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { bin, buildWeb, checkNode, findBrowser, installPackages, ROOT, runAside } from './prepare.mjs';

checkNode();
installPackages();
await buildWeb();
await buildWeb({ gallery: true });

const KIVO_CHROMIUM = findBrowser();
// The client's modules run here as they do in the browser.
const BROWSER_HALF = join('tests', 'browser.tsconfig.json');
const all = readdirSync(join(ROOT, 'scripts', 'bench'))
  .filter((name) => name.endsWith('.ts'))
  .map((name) => name.slice(0, -3));
const isShort = process.argv.includes('--short');
const chosen = process.argv.slice(2).filter((name) => name !== '--short');
const waiting = chosen.length > 0 ? chosen : all;
/** One that takes longer is stuck, and must not keep the others from running. */
const longestMs = waiting.length > 1 ? 4 * 60_000 : undefined;

// Figures need the machine to themselves; to see whether they still work, several go at once.
await Promise.all(Array.from({ length: isShort ? 4 : 1 }, measureNext));

async function measureNext() {
  for (let name = waiting.shift(); name; name = waiting.shift()) {
    const script = join('scripts', 'bench', `${name}.ts`);
    const { status, signal, output } = await runAside(
      process.execPath,
      [bin('tsx'), '--tsconfig', BROWSER_HALF, script],
      {
        env: { ...process.env, KIVO_CHROMIUM, KIVO_BENCH_SHORT: isShort ? '1' : '' },
        timeout: longestMs,
      },
    );
    console.log(`\n${name}\n${output.trimEnd()}`);
    if (status === 0) continue;
    console.error(`  ${name} ${signal ? 'took too long and was ended' : 'failed'}`);
    process.exitCode = 1;
  }
}
