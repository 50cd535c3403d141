import { createApp } from './app';
import { createSampleWorld, isEmptyWorld, sampleSignIn } from './demo/world';
import { hasFfmpeg } from './media/video';
import { failToStart, readSettings } from './settings';

async function start(): Promise<void> {
  const app = createApp(readSettings(process.env));
  // First, so that a second server with the same folder ends before it changes anything.
  const address = (await app.listen()).replace('127.0.0.1', 'localhost');
  if (isEmptyWorld(app) && !process.argv.includes('--empty')) {
    console.log('Making the sample world ...');
    await createSampleWorld(app);
  }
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
    app.close().then(() => process.exit(0), failToStart);
  };
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}

start().catch(failToStart);
