import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { AuthClient } from '#/authClient';
import type { SessionReply } from '#/contract/auth';
import { createApp, type App } from '../server/app';
import type { Settings } from '../server/settings';

/** A server of a test's own: a free port, an empty database, gone with its folder. */
export interface TestServer {
  address: string;
  app: App;
  /** Signs up as a person would, with the code that was sent. */
  newAccount(name: string, more?: { invite_code?: string }): Promise<SessionReply>;
  /** The newest code that went to an address. */
  codeFor(address: string): string;
  close(): Promise<void>;
}

export const PASSWORD = 'river-stone-42';

export async function startServer(settings: Partial<Settings> = {}): Promise<TestServer> {
  const data = mkdtempSync(join(tmpdir(), 'kivo-test-'));
  const app = createApp({ port: 0, data, processingPace: 50, ...settings });
  const address = await app.listen();

  const codeFor = (target: string) => {
    const code = /\b\d{6}\b/.exec(app.outbox.letters(target)[0]?.body ?? '')?.[0];
    if (!code) throw new Error(`no code was sent to ${target}`);
    return code;
  };
  return {
    address,
    app,
    codeFor,
    async newAccount(name, more) {
      const client = new AuthClient(address);
      const username = name.toLowerCase().replace(/[^a-z0-9]/g, '');
      const email = `${username}@example.com`;
      await client.registerStart(email);
      const { ticket } = await client.registerVerify(email, codeFor(email));
      // Test after test signs up an Ada.
      app.limits.clear(`codes sign-up ${email}`);
      const birth = { birth_year: 1995, birth_month: 4, birth_day: 12 };
      return client.registerComplete({ ticket, username, name, password: PASSWORD, ...birth, ...more });
    },
    async close() {
      await app.close();
      rmSync(data, { recursive: true, force: true });
    },
  };
}
