import { createReadStream, readdirSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

interface WebFile {
  path: string;
  type: string;
  size: number;
  /** Its name changes with its content. */
  isFixed: boolean;
  /** Made at the first request for it, and kept: the client is four times as large without. */
  packed?: Promise<Buffer>;
}

const TYPES = new Map([
  ['.html', 'text/html; charset=utf-8'],
  ['.js', 'text/javascript; charset=utf-8'],
  ['.css', 'text/css; charset=utf-8'],
  ['.json', 'application/json; charset=utf-8'],
  ['.map', 'application/json; charset=utf-8'],
  ['.txt', 'text/plain; charset=utf-8'],
  ['.wasm', 'application/wasm'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.gif', 'image/gif'],
  ['.webp', 'image/webp'],
  ['.svg', 'image/svg+xml'],
  ['.ico', 'image/x-icon'],
  ['.ttf', 'font/ttf'],
  ['.otf', 'font/otf'],
  ['.woff', 'font/woff'],
  ['.woff2', 'font/woff2'],
  ['.mp3', 'audio/mpeg'],
  ['.m4a', 'audio/mp4'],
  ['.wav', 'audio/wav'],
  ['.ogg', 'audio/ogg'],
  ['.mp4', 'video/mp4'],
]);

/** In a shorter reply there is nothing to save. */
const WORTH_PACKING = 1_024;
const PACKED = /^text\/|json|svg|wasm|font\/[ot]tf/;
const pack = promisify(gzip);

/** Serves the built web client, so that one address is the whole system. Every other page address is its start page. */
export function serveWeb(fastify: FastifyInstance, folder: string): void {
  let files = new Map<string, WebFile>();
  let builtAt = 0;

  fastify.setNotFoundHandler((request, reply) => {
    const path = decodePath(request.url);
    const asks = request.method === 'GET' || request.method === 'HEAD';
    if (!asks || path === null) return notFound(reply);
    refresh();
    const file = files.get(path) ?? (wantsPage(request) ? files.get('/index.html') : undefined);
    if (file) return send(request, reply, file);
    if (!wantsPage(request)) return notFound(reply);
    return reply
      .code(404)
      .type('text/plain; charset=utf-8')
      .send('The web client has not been built yet. "npm start" builds it.');
  });

  /** Only names that the folder really holds are served; a new build is noticed by its start page. */
  function refresh() {
    const found = statSync(join(folder, 'index.html'), { throwIfNoEntry: false });
    if (found?.mtimeMs === builtAt) return;
    builtAt = found?.mtimeMs ?? 0;
    files = found ? listFiles(folder) : new Map();
  }
}

/** What calls answer is compressed, as files are: a long list of chats is a tenth then. */
export function packReplies(fastify: FastifyInstance): void {
  fastify.addHook('onSend', async (request, reply, payload) => {
    if (typeof payload !== 'string' || payload.length < WORTH_PACKING || !takesPacked(request))
      return payload;
    const vary = [reply.getHeader('Vary'), 'Accept-Encoding'].filter(Boolean).join(', ');
    reply.headers({ 'Content-Encoding': 'gzip', Vary: vary });
    return pack(payload);
  });
}

export function escapeHtml(text: string): string {
  const marks: Record<string, string> = {
    '&': '&amp;',
    '<': '&lt;',
    '>': '&gt;',
    '"': '&quot;',
    "'": '&#39;',
  };
  return text.replace(/[&<>"']/g, (mark) => marks[mark] ?? mark);
}

export function isLoopbackAddress(address: string | undefined): boolean {
  return /^(::ffff:)?127\.\d+\.\d+\.\d+$|^::1$/.test(address ?? '');
}

/** Whether a Host header or the host of an address names this machine itself. */
export function isLocalName(host: string | undefined): boolean {
  return /^(localhost|127\.\d+\.\d+\.\d+|\[::1\])(:\d+)?$/i.test(host ?? '');
}

function listFiles(folder: string): Map<string, WebFile> {
  const files = new Map<string, WebFile>();
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile() || entry.name.startsWith('.')) continue;
    const path = join(entry.parentPath, entry.name);
    const address = path.slice(folder.length).replaceAll('\\', '/');
    files.set(address, {
      path,
      type: TYPES.get(extname(entry.name).toLowerCase()) ?? 'application/octet-stream',
      size: statSync(path).size,
      isFixed: /[.-][0-9a-f]{32}\./.test(entry.name),
    });
  }
  const start = files.get('/index.html');
  if (start) files.set('/', start);
  return files;
}

async function send(request: FastifyRequest, reply: FastifyReply, file: WebFile) {
  const isPacked = PACKED.test(file.type) && takesPacked(request);
  if (isPacked) file.packed ??= readFile(file.path).then((bytes) => pack(bytes));
  const packed = isPacked ? await file.packed : undefined;
  return reply
    .code(200)
    .headers({
      'Content-Type': file.type,
      'Content-Length': packed?.length ?? file.size,
      'Cache-Control': file.isFixed ? 'public, max-age=31536000, immutable' : 'no-cache',
      Vary: 'Accept-Encoding',
      ...(packed && { 'Content-Encoding': 'gzip' }),
    })
    .send(packed ?? createReadStream(file.path));
}

function takesPacked({ headers }: FastifyRequest): boolean {
  return /\bgzip\b/.test(String(headers['accept-encoding']));
}

function notFound(reply: FastifyReply) {
  return reply.code(404).send({ error: 'There is nothing at this address' });
}

function wantsPage(request: FastifyRequest): boolean {
  return (request.headers.accept ?? '').includes('text/html');
}

function decodePath(url: string): string | null {
  try {
    return decodeURIComponent(url.split('?', 1)[0] ?? '');
  } catch {
    return null;
  }
}
