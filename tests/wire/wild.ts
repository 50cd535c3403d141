/*
 * Runs a local HTTP server whose replies each test decides, and points the client at it. It
 * registers its own hooks for starting, clearing and stopping, so it must be called where hooks
 * may be declared. Tests replace answer on the returned object and read seen afterwards.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { setServerUrl } from '#/config';

export interface Exchange {
  request: IncomingMessage;
  reply: ServerResponse;
  body: Buffer;
  /** How many requests for this path came before. */
  before: number;
  json(status: number, value: unknown): void;
}

/** A server that behaves as badly as a test asks. The client's modules are pointed at it. */
export function wildServer() {
  const wild = {
    // Looked up for each request, so a test can replace it at any time. Until then requests are
    // recorded but stay unanswered.
    answer: (_exchange: Exchange): void => undefined,
    /** What came in since the test began. */
    seen: [] as { path: string; at: number; body: Buffer; request: IncomingMessage }[],
    address: '',
  };
  const server = createServer(async (request, reply) => {
    const path = request.url ?? '';
    const at = Date.now();
    const parts: Buffer[] = [];
    try {
      // A client that breaks off while sending makes this loop throw; such a request is neither
      // recorded nor answered.
      for await (const part of request) parts.push(part as Buffer);
    } catch {
      return;
    }
    const body = Buffer.concat(parts);
    // Counted before this request is added, so the first for a path has 0 and the third has 2.
    const before = wild.seen.filter((it) => it.path === path).length;
    wild.seen.push({ path, at, body, request });
    const json = (status: number, value: unknown) =>
      void reply.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(value));
    wild.answer({ request, reply, body, before, json });
  });
  beforeAll(async () => {
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    wild.address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    await setServerUrl(wild.address);
  });
  beforeEach(() => {
    wild.seen = [];
  });
  afterAll(async () => {
    // Closing waits for open connections, and a request left unanswered would hold it up for good.
    server.closeAllConnections();
    await new Promise((resolve) => server.close(resolve));
  });
  return wild;
}
