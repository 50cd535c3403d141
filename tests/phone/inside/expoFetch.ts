/*
 * Carries requests to the host. A request is made with the response that it will fill: start
 * resolves once the answer is in place, and the response then reads status, headers and body from
 * it.
 */
import { SharedObject } from './expoObjects';
import { host, type Answer } from './host';

export class NativeResponse extends SharedObject {
  answer?: Answer;
  url = '';
  redirected = false;
  bodyUsed = false;
  statusText = '';

  get _rawHeaders() {
    return Object.entries(this.answer?.headers ?? {});
  }
  get status() {
    // Until an answer is there, the status is -1 and the body reads as empty.
    return this.answer?.status ?? -1;
  }
  text() {
    return Promise.resolve(this.answer ? host.text(this.answer.body, 'utf8') : '');
  }
  arrayBuffer() {
    // Copying gives a buffer of the phone's own kind, exactly as long as the body.
    return Promise.resolve(new Uint8Array(this.answer?.body ?? []).buffer);
  }
}

interface Init {
  method: string;
  headers: [string, string][];
}

export class NativeRequest extends SharedObject {
  private hangUp = () => {};
  private fail: (error: Error) => void = () => undefined;

  constructor(private readonly response: NativeResponse) {
    super();
  }

  start(url: string, { method, headers }: Init, body: Uint8Array | null): Promise<void> {
    return new Promise((resolve, reject) => {
      this.fail = reject;
      this.hangUp = host.request({ url, method, headers, body: body ?? undefined }, (answer, error) => {
        if (!answer) return reject(new Error(error));
        Object.assign(this.response, { answer, url });
        resolve();
      });
    });
  }

  cancel(): void {
    this.hangUp();
    // Does nothing once start has settled, as a promise settles only once.
    this.fail(new Error('The operation was aborted'));
  }
}
