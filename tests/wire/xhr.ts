/*
 * Puts a small XMLHttpRequest over Node's HTTP client into the global scope, so importing it is
 * enough. Every outcome, whether reply, error, timeout or abort, goes through one private method,
 * which lets only the first of them reach its listener.
 */
import { request, type ClientRequest } from 'node:http';

type Listener = ((event: { lengthComputable: boolean; loaded: number; total: number }) => void) | null;

/** The part of a browser's XMLHttpRequest that uploads and streamed replies use, over Node's own client. */
class NodeRequest {
  status = 0;
  responseText = '';
  timeout = 0;
  upload: { onprogress: Listener } = { onprogress: null };
  onprogress: Listener = null;
  onload: Listener = null;
  onerror: Listener = null;
  ontimeout: Listener = null;
  onabort: Listener = null;

  private address = '';
  private headers: Record<string, string> = {};
  private exchange?: ClientRequest;
  private ended = false;

  /**
   * The method is ignored: send always posts.
   */
  open(_method: 'POST', address: string) {
    this.address = address;
  }

  setRequestHeader(name: string, value: string) {
    this.headers[name] = value;
  }

  abort() {
    this.end(this.onabort);
  }

  async send(body: string | Uint8Array | Blob) {
    const bytes = Buffer.from(
      body instanceof Blob ? new Uint8Array(await body.arrayBuffer()) : (body as Uint8Array),
    );
    // Reading a Blob takes a moment, and an abort during it must keep the request from starting.
    if (this.ended) return;
    const options = { method: 'POST', headers: { ...this.headers, 'Content-Length': bytes.length } };
    this.exchange = request(this.address, options, (reply) => {
      this.status = reply.statusCode ?? 0;
      // Keeps a character whole when its bytes are split between two pieces.
      reply.setEncoding('utf8');
      reply.on('data', (text: string) => {
        this.responseText += text;
        this.onprogress?.(progress(0, 0));
      });
      reply.on('end', () => this.end(this.onload));
      reply.on('error', () => this.end(this.onerror));
    });
    this.exchange.on('error', () => this.end(this.onerror));
    // Measures silence on the connection, not the whole duration; 0 sets no limit.
    if (this.timeout) this.exchange.setTimeout(this.timeout, () => this.end(this.ontimeout));
    // Progress comes once, when everything is handed over: 500 bytes are reported as 500 of 500.
    this.exchange.end(bytes, () => this.upload.onprogress?.(progress(bytes.length, bytes.length)));
  }

  private end(tell: Listener) {
    if (this.ended) return;
    // Set before destroying, since that can raise an error event which would otherwise be reported
    // as a second outcome.
    this.ended = true;
    if (tell !== this.onload) this.exchange?.destroy();
    tell?.(progress(0, 0));
  }
}

function progress(loaded: number, total: number) {
  return { lengthComputable: total > 0, loaded, total };
}

Object.assign(globalThis, { XMLHttpRequest: NodeRequest, ProgressEvent: Event });
