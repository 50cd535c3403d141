/* eslint-disable import/export -- these exports take the place of the app's own */
import type * as http from '#/platform/http';
import { readFile } from './files';

export * from '#/platform/http';

/** Uploads and streamed replies take the same way as all calls: they come whole, or not at all. */
async function send(address: string, headers: Record<string, string>, body: BodyInit, signal?: AbortSignal) {
  const reply = await fetch(address, { method: 'POST', headers, body, signal });
  return { status: reply.status, text: await reply.text() };
}

export const upload: typeof http.upload = async ({ address, headers, body, onProgress }) => {
  const bytes = typeof body === 'string' ? await readFile(body) : body;
  onProgress?.(0, bytes.length);
  const reply = await send(address, headers, bytes as BodyInit);
  onProgress?.(bytes.length, bytes.length);
  return reply;
};

export const stream: typeof http.stream = async ({ address, headers, body, onText, signal }) => {
  const reply = await send(address, headers, body, signal);
  onText(reply.text);
  return reply;
};
