import { asRequestBody } from './requestBody';

export interface HttpReply {
  status: number;
  text: string;
}

export interface Upload {
  address: string;
  headers: Record<string, string>;
  /** The bytes themselves, or the address of a file, which then need not pass through memory. */
  body: Uint8Array | string;
  /** Called whenever both counts are known, in bytes. */
  onProgress?: (sent: number, total: number) => void;
  timeoutMs?: number;
}

/**
 * However slow a connection is, an upload that stands still for so long is given up: whoever waits for it could do
 * nothing else. Some phones tell of progress only now and then.
 */
const SILENCE_MS = 60_000;

/** Posts bytes. A reply of any status is a reply; only a network failure, a time-out or silence fails. */
export async function upload({ body, onProgress, ...request }: Upload): Promise<HttpReply> {
  const prepared = await asRequestBody(body);
  const abort = new AbortController();
  let silence: ReturnType<typeof setTimeout> | undefined;
  const heard = () => {
    clearTimeout(silence);
    silence = setTimeout(() => abort.abort(), SILENCE_MS);
  };
  heard();
  try {
    return await exchange({ method: 'POST', signal: abort.signal, ...request }, prepared.body, (running) => {
      running.upload.onprogress = (event) => {
        heard();
        if (event.lengthComputable) onProgress?.(event.loaded, event.total);
      };
    });
  } finally {
    clearTimeout(silence);
    prepared.release();
  }
}

export interface Stream {
  address: string;
  headers: Record<string, string>;
  body: string;
  /** Called with each new piece of the reply's text, whatever the status. */
  onText: (text: string) => void;
  signal?: AbortSignal;
}

/** Posts a text and hands the reply over as it arrives; settles when it is complete. */
export async function stream({ body, onText, ...request }: Stream): Promise<HttpReply> {
  let seen = 0;
  function take(text: string) {
    const added = text.slice(seen);
    seen = text.length;
    if (added) onText(added);
  }
  const reply = await exchange({ method: 'POST', ...request }, body, (running) => {
    running.onprogress = () => take(running.responseText);
  });
  take(reply.text);
  return reply;
}

interface Request extends Pick<Upload, 'address' | 'headers' | 'timeoutMs'> {
  method: string;
  signal?: AbortSignal;
}

/** `listen` may add listeners to the request before it sets out. */
export function exchange(
  { method, address, headers, signal, timeoutMs = 0 }: Request,
  body: XMLHttpRequestBodyInit | null,
  listen?: (running: XMLHttpRequest) => void,
): Promise<HttpReply> {
  return new Promise((resolve, reject) => {
    // `fetch` tells nothing of an upload's progress on either platform.
    const running = new XMLHttpRequest();
    const abort = () => running.abort();
    function fail(name: string) {
      signal?.removeEventListener('abort', abort);
      reject(Object.assign(new Error(`The request failed: ${name}`), { name }));
    }
    running.open(method, address);
    for (const [name, value] of Object.entries(headers)) running.setRequestHeader(name, value);
    running.timeout = timeoutMs;
    listen?.(running);
    running.onload = () => {
      signal?.removeEventListener('abort', abort);
      resolve({ status: running.status, text: running.responseText });
    };
    running.onerror = () => fail('NetworkError');
    running.ontimeout = () => fail('TimeoutError');
    running.onabort = () => fail('AbortError');
    if (signal?.aborted) return fail('AbortError');
    signal?.addEventListener('abort', abort);
    running.send(body);
  });
}
