import { afterAll, beforeAll } from 'vitest';
import { setServerUrl } from '#/config';
import type { Settings } from '../../server/settings';
import { startServer, type TestServer } from '../server';

/** One server for the tests of a file, with the client's modules pointed at it. */
export function withServer(settings: Partial<Settings> = {}): TestServer {
  const server = {} as TestServer;
  beforeAll(async () => {
    Object.assign(server, await startServer(settings));
    await setServerUrl(server.address);
  });
  afterAll(() => server.close());
  return server;
}
