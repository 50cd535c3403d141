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
  signal?: AbortSignal;
  timeoutMs?: number;
}

/** Posts bytes. A reply of any status is a reply; only a network failure, a time-out or an abort fails. */
export async function upload({ body, onProgress, ...request }: Upload): Promise<HttpReply> {
  const prepared = await asRequestBody(body);
  try {
    return await post(request, prepared.body, (exchange) => {
      exchange.upload.onprogress = (event) => {
        if (event.lengthComputable) onProgress?.(event.loaded, event.total);
      };
    });
  } finally {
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
  const reply = await post(request, body, (exchange) => {
    exchange.onprogress = () => take(exchange.responseText);
  });
  take(reply.text);
  return reply;
}

type Request = Pick<Upload, 'address' | 'headers' | 'signal' | 'timeoutMs'>;

function post(
  { address, headers, signal, timeoutMs = 0 }: Request,
  body: XMLHttpRequestBodyInit,
  listen: (exchange: XMLHttpRequest) => void,
): Promise<HttpReply> {
  return new Promise((resolve, reject) => {
    // `fetch` tells nothing of an upload's progress on either platform.
    const exchange = new XMLHttpRequest();
    const abort = () => exchange.abort();
    function fail(name: string) {
      signal?.removeEventListener('abort', abort);
      reject(Object.assign(new Error(`The request failed: ${name}`), { name }));
    }
    exchange.open('POST', address);
    for (const [name, value] of Object.entries(headers)) exchange.setRequestHeader(name, value);
    exchange.timeout = timeoutMs;
    listen(exchange);
    exchange.onload = () => {
      signal?.removeEventListener('abort', abort);
      resolve({ status: exchange.status, text: exchange.responseText });
    };
    exchange.onerror = () => fail('NetworkError');
    exchange.ontimeout = () => fail('TimeoutError');
    exchange.onabort = () => fail('AbortError');
    if (signal?.aborted) return fail('AbortError');
    signal?.addEventListener('abort', abort);
    exchange.send(body);
  });
}
