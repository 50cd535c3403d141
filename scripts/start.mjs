// npm start: everything that runs Kivo on this machine. `npm start -- --empty` starts without the sample world.
import { spawn } from 'node:child_process';
import { buildWeb, checkNode, installFfmpeg, installPackages, ROOT } from './prepare.mjs';

const parent = process.ppid;
checkNode();
const videos = installFfmpeg();
installPackages();
const client = buildWeb();
await videos;

// It makes the sample world while the client is being built, and says its address when both stand.
const server = spawn(
  process.execPath,
  ['--import', 'tsx', 'server/main.ts', '--await-client', ...process.argv.slice(2)],
  { cwd: ROOT, stdio: ['pipe', 'inherit', 'inherit'] },
);
// Ctrl-C reaches the server too; this process only waits for it.
for (const signal of ['SIGINT', 'SIGTERM']) {
  process.on(signal, () => signal === 'SIGTERM' && server.kill(signal));
}
// An npm that is killed leaves this process behind: the server would hold its port and folder against the next start.
const isByNpm = process.env.npm_lifecycle_event !== undefined;
if (isByNpm) setInterval(() => process.ppid !== parent && server.kill(), 100).unref();
server.on('exit', (code, signal) => process.exit(code ?? (signal === 'SIGINT' ? 0 : 1)));
// A server that has ended reads no more; its exit says all.
server.stdin.on('error', () => undefined);

await client;
server.stdin.end('built');
