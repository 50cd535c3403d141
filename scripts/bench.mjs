// npm run bench: prints the figures that must stay good. `npm run bench -- poll` measures one of them.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { bin, buildWeb, checkNode, findBrowser, installPackages, ROOT, run } from './prepare.mjs';

checkNode();
installPackages();
buildWeb();
buildWeb({ gallery: true });

const KIVO_CHROMIUM = findBrowser();
const all = readdirSync(join(ROOT, 'scripts', 'bench'))
  .filter((name) => name.endsWith('.ts'))
  .map((name) => name.slice(0, -3));
const chosen = process.argv.slice(2);
for (const name of chosen.length > 0 ? chosen : all) {
  console.log(`\n${name}`);
  const { status } = run(process.execPath, [bin('tsx'), join('scripts', 'bench', `${name}.ts`)], {
    env: { ...process.env, KIVO_CHROMIUM },
  });
  if (status !== 0) process.exitCode = 1;
}
