import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import type { SessionReply } from '#/contract/auth';
import type * as ChatMedia from '#/crypto/chatMedia';
import type * as Media from '#/media';
import { bundle } from '../bundle';
import { expect, test } from './fixtures';

declare global {
  interface Window {
    client: typeof ChatMedia & Pick<typeof Media, 'refreshMediaKey'>;
  }
}

const PHOTO = readFileSync(join(__dirname, 'media', 'photo.jpg'));

const CLIENT = `
  import * as chatMedia from '#/crypto/chatMedia';
  import { refreshMediaKey } from '#/media';
  window.client = { ...chatMedia, refreshMediaKey };`;

test('a photo goes from one browser to another, and the server holds no plain byte of it', async ({
  browser,
  server,
}) => {
  const script = await bundle({ stdin: { contents: CLIENT, resolveDir: __dirname } });
  const openClient = async (on: Browser, { token, user }: SessionReply) => {
    const page = await (await on.newContext()).newPage();
    await page.goto(`${server.address}/healthz`);
    await page.addScriptTag({ content: script });
    await page.evaluate(([t, id]) => window.client.refreshMediaKey(t, id), [token, user.user_id] as const);
    return page;
  };
  const [anna, ben] = await Promise.all([
    server.newAccount('Anna Private'),
    server.newAccount('Ben Private'),
  ]);
  const [sender, receiver] = await Promise.all([openClient(browser, anna), openClient(browser, ben)]);

  const message = await sender.evaluate(
    async ([token, photo]) => {
      const uri = `data:image/jpeg;base64,${photo}`;
      return window.client.uploadChatMedia(token, { uri, mimeType: 'image/jpeg' });
    },
    [anna.token, PHOTO.toString('base64')] as const,
  );
  const shown = await receiver.evaluate(async (sent) => {
    const picture = new Image();
    picture.src = (await window.client.resolveChatMedia(sent)) ?? '';
    await picture.decode();
    const bytes = new Uint8Array(await (await fetch(picture.src)).arrayBuffer());
    return { width: picture.naturalWidth, bytes: [...bytes] };
  }, message);
  expect(shown.width).toBeGreaterThan(0);
  expect(PHOTO.equals(Uint8Array.from(shown.bytes))).toBe(true);

  const { data } = server.app.settings;
  const files = readdirSync(data, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  const stored = files.map((entry) => readFileSync(join(entry.parentPath, entry.name)));
  const sealed = stored.filter((bytes) => bytes.includes('KIVOEM01'));
  expect(sealed.length).toBeGreaterThan(0);
  const piece = PHOTO.subarray(1_000, 1_032);
  expect(stored.some((bytes) => bytes.includes(piece))).toBe(false);
});
