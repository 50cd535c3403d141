// npm run bench: prints the figures that must stay good. `npm run bench -- poll` measures one of them.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { bin, buildWeb, checkNode, findBrowser, installPackages, ROOT, run } from './prepare.mjs';

checkNode();
installPackages();
buildWeb();
buildWeb({ gallery: true });

/** One that takes longer is stuck, and must not keep the others from running. */
const LONGEST_MS = 4 * 60_000;
const KIVO_CHROMIUM = findBrowser();
// The client's modules run here as they do in the browser.
const BROWSER_HALF = join('tests', 'browser.tsconfig.json');
const all = readdirSync(join(ROOT, 'scripts', 'bench'))
  .filter((name) => name.endsWith('.ts'))
  .map((name) => name.slice(0, -3));
const chosen = process.argv.slice(2);
for (const name of chosen.length > 0 ? chosen : all) {
  console.log(`\n${name}`);
  const { status, error } = run(
    process.execPath,
    [bin('tsx'), '--tsconfig', BROWSER_HALF, join('scripts', 'bench', `${name}.ts`)],
    {
      env: { ...process.env, KIVO_CHROMIUM },
      timeout: LONGEST_MS,
    },
  );
  if (status === 0) continue;
  console.error(`  ${name} ${error?.code === 'ETIMEDOUT' ? 'took too long and was ended' : 'failed'}`);
  process.exitCode = 1;
}
