import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { createApp } from './app';
import { createSampleWorld, isEmptyWorld, sampleSignIn } from './demo/world';
import { claimFolder } from './folder';
import { hasFfmpeg } from './media/video';
import { failToStart, readSettings } from './settings';

const INSTALLERS = {
  'apt-get': 'sudo apt-get install ffmpeg',
  dnf: 'sudo dnf install ffmpeg-free',
  pacman: 'sudo pacman -S ffmpeg',
  apk: 'apk add ffmpeg',
  brew: 'brew install ffmpeg',
  'winget.exe': 'winget install ffmpeg',
};

async function start(): Promise<void> {
  const client = process.argv.includes('--await-client') ? clientBuilt() : undefined;
  const settings = readSettings(process.env);
  // First, so that a second server ends before it changes anything.
  claimFolder(settings.data);
  const app = createApp(settings);
  const address = (await app.listen()).replace('127.0.0.1', 'localhost');
  if (isEmptyWorld(app) && !process.argv.includes('--empty')) {
    console.log('Making the sample world ...');
    await createSampleWorld(app);
  }
  await client;
  console.log(`Kivo runs on ${address}; codes for signing in are shown on ${address}/outbox`);
  if (!hasFfmpeg()) console.log(`Videos can't be cut and have no still picture here. ${howToGetFfmpeg()}`);
  const sample = sampleSignIn(app);
  if (sample) {
    console.log(`Sign in as ${sample.usernames.join(', ')} with the password ${sample.password}`);
  }

  let stopping = false;
  const stop = () => {
    if (stopping) return;
    stopping = true;
    app.close().then(() => process.exit(0), failToStart);
  };
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}

/**
 * The program that started this server builds the client meanwhile, and writes a word to the standard input when that
 * is done. If it ends without one, the server ends, too.
 */
async function clientBuilt(): Promise<void> {
  const word = await text(process.stdin).catch(() => '');
  if (!word) process.exit(1);
}

function howToGetFfmpeg(): string {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const isThere = (program: string) => folders.some((folder: string) => existsSync(join(folder, program)));
  const found = Object.entries(INSTALLERS).find(([program]) => isThere(program));
  return found ? `"${found[1]}" changes that.` : 'Install ffmpeg to change that.';
}

start().catch(failToStart);
