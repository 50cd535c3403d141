import { createApp } from './app';
import { createSampleWorld, isEmptyWorld, sampleSignIn } from './demo/world';
import { hasFfmpeg } from './media/video';
import { readSettings, StartError } from './settings';

async function start(): Promise<void> {
  const app = createApp(readSettings(process.env));
  if (isEmptyWorld(app) && !process.argv.includes('--empty')) {
    console.log('Making the sample world ...');
    await createSampleWorld(app);
  }
  const address = (await app.listen()).replace('127.0.0.1', 'localhost');
  console.log(`Kivo runs on ${address}; codes for signing in are shown on ${address}/outbox`);
  if (!hasFfmpeg()) console.log('Without ffmpeg videos are served whole, and without a still picture.');
  const sample = sampleSignIn(app);
  if (sample) {
    console.log(`Sign in as ${sample.usernames.join(', ')} with the password ${sample.password}`);
  }

  let stopping = false;
  const stop = () => {
    if (stopping) return;
    stopping = true;
    app.close().then(() => process.exit(0), fail);
  };
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}

function fail(error: unknown): void {
  console.error(error instanceof StartError ? error.message : error);
  process.exit(1);
}

start().catch(fail);
