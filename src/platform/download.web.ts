import type { Download } from './download';

/** The bytes at an address. Fails when the server says nothing for too long. */
export async function download(address: string, silenceMs: number): Promise<Download> {
  const abort = new AbortController();
  let silence: ReturnType<typeof setTimeout> | undefined;
  const heard = () => {
    clearTimeout(silence);
    silence = setTimeout(() => abort.abort(), silenceMs);
  };
  heard();
  try {
    const reply = await fetch(address, { signal: abort.signal });
    const parts: Uint8Array<ArrayBuffer>[] = [];
    const reader = reply.body?.getReader();
    for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
      heard();
      parts.push(piece.value);
    }
    return { status: reply.status, bytes: new Uint8Array(await new Blob(parts).arrayBuffer()) };
  } finally {
    clearTimeout(silence);
  }
}
