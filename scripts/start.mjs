// npm start: everything that runs Kivo on this machine. `npm start -- --empty` starts without the sample world.
import { spawn } from 'node:child_process';
import { bin, buildWeb, checkNode, installPackages, ROOT } from './prepare.mjs';

checkNode();
installPackages();
buildWeb();

const server = spawn(process.execPath, [bin('tsx'), 'server/main.ts', ...process.argv.slice(2)], {
  cwd: ROOT,
  stdio: 'inherit',
});
// Ctrl-C reaches the server too; this process only waits for it.
for (const signal of ['SIGINT', 'SIGTERM']) {
  process.on(signal, () => signal === 'SIGTERM' && server.kill(signal));
}
server.on('exit', (code, signal) => process.exit(code ?? (signal === 'SIGINT' ? 0 : 1)));
