// How fast private files and messages are sealed and opened, and how long the interface has to wait meanwhile.
import { randomBytes } from 'node:crypto';
import { runnerImport } from 'vite';
import type * as MediaFile from '#/crypto/mediaFile';
import type * as Messages from '#/crypto/messages';
import type * as State from '#/crypto/state';
import type { DmMessage } from '#/contract/chat';
import config from '../../vitest.config.mjs';
import { b64, newDevice, sealMessage } from '../../tests/sealing';
import { print, sized } from '../figures';

const MEGABYTES = sized(20, 1);
const PAGE = 40;

/** One bundle, so that all modules share the keys. It can load nothing later, so the cipher is made ready at once. */
const ENTRY = `
  import { ready } from '#/platform/cipher';
  await ready();
  export * as files from '#/crypto/mediaFile';
  export * as messages from '#/crypto/messages';
  export * as state from '#/crypto/state';`;

interface Client {
  files: typeof MediaFile;
  messages: typeof Messages;
  state: typeof State;
}

async function main() {
  // The entry exists only as text, so a small plugin serves it under a made-up name. Aliases and
  // constants come from the test configuration, because the imports in the entry need them.
  const { module } = await runnerImport<Client>('virtual:client', {
    configFile: false,
    logLevel: 'error',
    resolve: config.resolve,
    define: config.define,
    plugins: [
      {
        name: 'client',
        // Answering null for other names leaves them to the usual resolution, so the real modules
        // are still found.
        resolveId: (id) => (id === 'virtual:client' ? id : null),
        load: (id) => (id === 'virtual:client' ? ENTRY : null),
      },
    ],
  });
  await measureFiles(module.files);
  await measurePage(module);
}

async function measureFiles({ encryptFileAsync, decryptFileAsync }: typeof MediaFile) {
  const plain = new Uint8Array(randomBytes(MEGABYTES * 1024 * 1024));
  // A first, small file is sealed outside the measurement. Its key and prefix are used for opening
  // only if the large result brings none of its own.
  const { key, prefix } = await encryptFileAsync(plain.subarray(0, 100_000));
  const sealing = await watched(() => encryptFileAsync(plain));
  const { cipher, ...secret } = sealing.result;
  const opening = await watched(() => decryptFileAsync(cipher, secret.key ?? key, secret.prefix ?? prefix));
  // Size over seconds: 20 MB in 400 ms gives 50 MB/s.
  print(`sealing a file of ${MEGABYTES} MB`, MEGABYTES / (sealing.ms / 1000), 'MB/s');
  print(`opening it`, MEGABYTES / (opening.ms / 1000), 'MB/s');
  print('longest wait of the interface', Math.max(sealing.longest, opening.longest), 'ms');
}

async function measurePage({ messages, state }: Client) {
  const sender = newDevice('2');
  const devices = { '2': [{ device_id: sender.id.slice(2), key: b64(sender.publicKey) }] };
  // Replaces fetch for the whole process, so any request is answered with the sender's device. It
  // has to be in place before the state is set up and the messages are read.
  globalThis.fetch = async () => new Response(JSON.stringify({ keys: devices }));
  const { id, myId } = await state.initE2EE('token', '1');
  // Each message is sealed on its own for the reader's device, under the same chat name that is
  // later given for reading. The plain text field stays empty, so the words are only in the sealed
  // part.
  const page = Array.from({ length: PAGE }, (_, index) => {
    const reader = { id: myId, publicKey: Buffer.from(id.pk) };
    const enc = sealMessage({ text: `Message ${index}` }, 'dm:1:2', sender, [reader]);
    return { id: String(index), kind: 'text', text: '', enc } as DmMessage;
  });
  const { ms, longest, result } = await watched(() => messages.decryptMessages(page, 'dm:1:2'));
  // Messages that could not be opened may take less time, so they stop the run instead of giving a
  // figure.
  if (result.some((message) => message.undecryptable)) throw new Error('the page could not be read');
  print(`reading a page of ${PAGE} sealed messages`, ms, 'ms');
  print('longest wait of the interface', longest, 'ms');
}

/** Runs some work beside a loop that stands for the interface: how long was it kept from its next turn? */
async function watched<T>(work: () => Promise<T>) {
  let longest = 0;
  let last = performance.now();
  let running = true;
  // Each turn notes how long ago the last one was. If the work holds the thread for 30 ms in one
  // piece, the next turn sees a gap of at least 30.
  const look = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    if (running) setImmediate(look);
  };
  // The first turn comes only after the synchronous start of the work, and its gap reaches back to
  // before it, so a block right at the beginning is counted.
  setImmediate(look);
  const start = performance.now();
  const result = await work();
  const ms = performance.now() - start;
  // This direct call counts the gap between the last turn and the end of the work. It still
  // schedules one more turn, which finds running false and stops, so the loop does not keep the
  // program alive.
  look();
  running = false;
  return { result, ms, longest };
}

void main();
